import { settingsManager } from '../../managers/SettingsManager';
import { connectionName } from '../../platform/phone/device';
import { alert, Button, chooseFromList, confirm, create, DigitsField, FieldSet, ToggleField } from '../../platform/ui';
import { run } from '../../ui/run';

const TAPS = 7;
/** How often the button has been tapped since the start, whichever screen it stood on. */
let taps = 0;

const isOn = () => settingsManager.getUserSetting('isInDevelopmentMode') === 1;

async function tapMode(): Promise<void> {
  if (++taps < TAPS) return;
  taps = 0;
  const question = `האם ברצונך ${isOn() ? 'לצאת מ' : 'להיכנס אל '}מצב פיתוח?`;
  if (!(await confirm('מצב פיתוח', question))) return;
  const isStored = await run(() => settingsManager.setUserSetting('isInDevelopmentMode', isOn() ? 0 : 1));
  if (isStored) await alert('בוצע');
}

/** For those who build the application. What they need besides the log shows in development mode alone. */
export class DevelopmentTools extends FieldSet {
  static override readonly tag: string = 'development-tools';
  #showsMore = false;

  protected override build(): void {
    this.title = 'כלי פיתוח';
    super.build([
      <ToggleField name="collectErrors" label="אסוף שגיאות" />,
      <div class="field-set-buttons">
        <Button text="מצב פיתוח" onTap={() => void tapMode()} />
      </div>,
    ]);
  }

  /** Adds the rest, once, while the mode is on. */
  showMore(): void {
    if (this.#showsMore || !isOn()) return;
    this.#showsMore = true;
    const list = create(Button, { text: 'הצג רשימת בחירה', onTap: () => void this.#choose(list) });
    this.add([
      <div class="field-set-buttons">
        <Button text="הצג מצב חיבור" onTap={() => void alert(`מצב חיבור: ${connectionName()}`)} />
        {list}
      </div>,
      <DigitsField label="שדה למספר טלפון" />,
    ]);
  }

  async #choose(beside: Button): Promise<void> {
    const options = [
      { text: 'First Option', value: 'first' },
      { text: 'Second Option', value: 'second' },
      { text: 'Third Option', value: 'third' },
    ];
    const chosen = await chooseFromList(options, { selected: 'second', title: 'בחר ערך', beside });
    if (chosen) await alert('בחירה השתנתה');
  }
}
