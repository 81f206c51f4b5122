import { Button } from './Button';
import { type Child, type ComponentEvents, toNodes } from './Component';
import { Overlay } from './Overlay';
import { texts } from './texts';
import './BottomSheet.css';

/**
 * A sheet at the bottom edge with cancel at the left and confirm at the right. Only the confirm button fires
 * `confirm`; every other way out closes it without a choice.
 */
export class BottomSheet extends Overlay {
  static override readonly tag: string = 'bottom-sheet';
  protected override readonly away = { transform: 'translateY(100%)' };
  declare readonly events: ComponentEvents & { confirm: [] };

  readonly #middle = (<div class="bottom-sheet-middle" />) as HTMLElement;

  /** What stands between the two buttons. */
  set middle(content: Child) {
    this.#middle.replaceChildren(...toNodes(content));
  }

  /** Fires `confirm` and closes. */
  confirm(): void {
    this.emit('confirm');
    void this.hide();
  }

  protected override build(children: Node[]): void {
    super.build([
      <div class="bottom-sheet-bar">
        <Button look="plain" text={texts.cancel} onTap={() => this.dismiss()} />
        {this.#middle}
        <Button look="strong" text={texts.ok} onTap={() => this.confirm()} />
      </div>,
      <div class="bottom-sheet-body">{children}</div>,
    ]);
  }
}
