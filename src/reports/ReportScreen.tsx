import type { EventClass } from '../core/events/event';
import { validateEmailFormat } from '../core/Validation';
import type { Progress, ReportResult } from '../managers/reports/send';
import { type SettingValues, settingsManager } from '../managers/SettingsManager';
import { type Component, create } from '../platform/ui/Component';
import { Field } from '../platform/ui/fields/Field';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { Form } from '../platform/ui/fields/Form';
import { alert } from '../platform/ui/messageBox';
import { toast } from '../platform/ui/toast';
import { deliver } from '../ui/deliver';
import { type Refusal, refuse } from '../ui/refuse';
import { Screen } from '../ui/Screen';
import { SelectionFieldSet } from '../ui/SelectionFieldSet';
import './ReportScreen.css';

/** By name, in the order in which they stand. Some say what is wrong with what was chosen. */
type Choices = Readonly<Record<string, Component & { check?(): Refusal | undefined }>>;

/**
 * The base of the screens that send a report. One says what the user may choose, and which operation takes that; once
 * the report has gone out it closes, and else stays as it was.
 */
export abstract class ReportScreen extends Screen {
  static override readonly tag: string = 'report-screen';

  override get holdsWork(): boolean {
    return false;
  }

  protected abstract readonly heading: string;
  protected abstract readonly choices: Choices;

  protected abstract send(onProgress: Progress): Promise<ReportResult>;

  /** Announced when the report has gone out. */
  protected abstract readonly sent: EventClass;
  /** What the user has to confirm then. */
  protected readonly confirmation: string | undefined;

  /** What is chosen, for the next time. The pickers with a `setting` keep theirs by themselves. */
  protected remembered(): SettingValues {
    return {};
  }

  /** What is wrong with the choices, if anything. */
  protected check(): Refusal | undefined {
    for (const choice of Object.values(this.choices)) {
      const refusal = choice.check?.();
      if (refusal) return refusal;
    }
    return validateEmailFormat(settingsManager.getUserSetting('myEmail')) ? undefined : 'לא מוגדר אי-מייל שלך';
  }

  /** Asks the user what the report needs to know besides. */
  protected prepare(): void | Promise<void> {}

  /** What comes after the report has gone out. */
  protected async conclude(): Promise<void> {
    if (this.confirmation) await alert('הצלחה', this.confirmation);
    else toast('הדו"ח נשלח');
    this.complete(new this.sent());
  }

  protected override build(): void {
    this.title = this.heading;
    this.confirmButtonVisible = true;
    this.append(<Form>{this.arrange()}</Form>);
  }

  /** Fields that follow each other stand on one card. */
  protected arrange(): Component[] {
    const cards: Component[] = [];
    let card: FieldSet | undefined;
    for (const choice of Object.values(this.choices)) {
      const isField = choice instanceof Field;
      if (isField && card) card.add(choice);
      else {
        card = isField ? create(FieldSet, { children: choice }) : undefined;
        cards.push(card ?? choice);
      }
    }
    return cards;
  }

  get #pickers(): SelectionFieldSet[] {
    return this.all(SelectionFieldSet);
  }

  protected override initialize(): void {
    super.initialize();
    void this.#open();
  }

  async #open(): Promise<void> {
    // Nothing can be sent before it is seen what there is to choose from.
    const isFilled = await this.run(async () => {
      for (const picker of this.#pickers) await picker.load();
    });
    if (!isFilled) await this.close();
  }

  #remember(): Promise<void> {
    const chosen = this.#pickers.flatMap(({ setting, ids }) => (setting ? [[setting, JSON.stringify(ids)]] : []));
    return settingsManager.setUserSettings({ ...Object.fromEntries(chosen), ...this.remembered() });
  }

  protected override async confirm(): Promise<void> {
    const refusal = this.check();
    if (refusal) return refuse(this, refusal);
    await this.prepare();
    const isSent = await deliver(async (onProgress) => {
      await this.#remember();
      return this.send(onProgress);
    });
    if (isSent) await this.conclude();
  }
}
