import { Button } from '../Button';
import { type ComponentEvents, create } from '../Component';
import { Panel } from '../Panel';
import './SelectionPanel.css';

/** A floating panel of buttons. `itemSelected` tells the name of the one pressed; the panel stays until it is hidden. */
export class SelectionPanel extends Panel {
  static override readonly tag: string = 'selection-panel';
  declare readonly events: ComponentEvents & { itemSelected: [name: string] };

  set items(items: readonly { name: string; text: string; icon?: string }[]) {
    for (const button of this.all(Button)) button.destroy();
    this.body.append(
      ...items.map((item) => create(Button, { ...item, onTap: () => this.emit('itemSelected', item.name) })),
    );
  }

  protected override build(children: Node[]): void {
    this.box.style.inlineSize ||= '340px';
    super.build(children);
  }
}
