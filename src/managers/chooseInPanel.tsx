import { isPhone } from '../platform/phone/device';
import { askInPanel } from '../platform/ui/askInPanel';
import { Button } from '../platform/ui/Button';
import { create } from '../platform/ui/Component';
import { Panel } from '../platform/ui/Panel';
import { texts } from '../platform/ui/texts';

interface PanelChoice<T> {
  /** Holds the fields to choose with. */
  content: Node;
  getChosen: () => T;
  /** Whether the button can be pressed with this choice. */
  isEnough: (chosen: T) => boolean;
  closable: boolean;
}

/** Shows a panel with fields and a button that takes what they say; undefined where it was closed without. */
export function chooseInPanel<T>({ content, getChosen, isEnough, closable }: PanelChoice<T>): Promise<T | undefined> {
  return askInPanel((answer: (chosen: T) => void) => {
    const size = isPhone() ? '90%' : '50%';
    const confirm = create(Button, { text: texts.ok, look: 'strong', onTap: () => answer(getChosen()) });
    const panel = create(Panel, { width: size, height: size, closable, bottom: confirm, children: content });
    const update = () => {
      confirm.disabled = !isEnough(getChosen());
    };
    panel.addEventListener('change', update);
    update();
    return panel;
  });
}
