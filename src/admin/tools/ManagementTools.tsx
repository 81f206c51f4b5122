/*
 * Draws the screen of buttons for backing up a school's data, fetching its settings again, moving
 * bookings and expenses to another owner, and repairing stored records. The managers and the
 * database do the actual work; the methods here ask the questions and tell the outcome. Most work
 * goes through the screen's run, which covers it with a mask, tells of a failure and returns
 * whether it succeeded. Moving students is different: it ends in an event that carries the two
 * vehicles, and another screen takes over from there.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { logger } from '../../core/Log';
import { getDataForSelectFromStore, type SelectOption } from '../../core/selectOptions';
import { database } from '../../database/Database';
import { backupRestoreManager } from '../../managers/BackupRestoreManager';
import { expensesManager } from '../../managers/ExpensesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { suppliersManager } from '../../managers/SuppliersManager';
import { testersManager } from '../../managers/TestersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { alert, Button, chooseFromList, chooseOption, confirm, FieldSet, Form } from '../../platform/ui';
import { Screen } from '../../ui/Screen';
import './ManagementTools.css';

/**
 * In milliseconds. A random draw of 0.5 gives 4 + 1 = 5 minutes, so the sleep is told 300,000.
 */
const MINUTE = 60_000;
const COPYING =
  'מתבצע גיבוי למכשירך. פעולה ארוכה! המתן בסבלנות עד גמר הגיבוי. אין לבטל את הגיבוי עד לסיומו. בסיום הקפד להעתיק את הגיבוי למקום בטוח.';

/** Four, five or six minutes, as long as the device may still be writing. */
const drawWait = () => (4 + Math.floor(Math.random() * 3)) * MINUTE;

/**
 * What byOrder needs of a choice. Indexes 1 and 2 settle the order at once, while 2 and 2 give 0
 * and leave it to the names.
 */
type Ordered = SelectOption<{ orderIndex: number }>;

/** As the school has ordered them, and by name where it hasn't. */
const byOrder = (a: Ordered, b: Ordered) => a.value.orderIndex - b.value.orderIndex || a.text.localeCompare(b.text);

/** What keeps a school's data in order, a tap for each. */
export class ManagementTools extends Screen {
  static override readonly tag: string = 'management-tools';

  /**
   * The three transfers that ask with dialogs run with mask: false, so that the mask doesn't lie
   * over their questions. The outer run is still there for a failure while the choices are being
   * loaded, and #transfer starts a second, masked run for the writing.
   */
  protected override build(): void {
    this.title = 'כלי ניהול';
    this.append(
      <Form>
        <FieldSet title="גיבוי">
          <Button look="plain" text="גיבוי נתונים" onTap={() => this.#backUp()} />
          <Button look="plain" text="גיבוי נתונים מקומי" onTap={() => this.#backUpLocally()} />
          <Button look="plain" text="שחזור פרמטרים" onTap={() => this.#refreshSettings()} />
        </FieldSet>
        <FieldSet title="אירגון">
          <Button look="plain" text="העברת תלמידים מרכב לרכב" onTap={() => this.#transferStudents()} />
          <Button
            look="plain"
            text="העברת טסטים מטסטר לטסטר"
            onTap={() => this.run(() => this.#transferTests(), { mask: false })}
          />
          <Button
            look="plain"
            text="העברת הוצאות מסוג הוצאה לסוג הוצאה"
            onTap={() => this.run(() => this.#transferExpensesByType(), { mask: false })}
          />
          <Button
            look="plain"
            text="העברת הוצאות מספק לספק"
            onTap={() => this.run(() => this.#transferExpensesBySupplier(), { mask: false })}
          />
        </FieldSet>
        <FieldSet title="עדכון">
          <Button look="plain" text={'עדכון ערך המע"מ'} disabled />
          <Button look="plain" text="עדכון חוקי התעבורה" disabled />
        </FieldSet>
        <FieldSet title="פיתוח">
          <Button look="plain" text="דווח שגיאות" onTap={() => this.#reportErrors()} />
          <Button look="plain" text="בדיקת מטלות לימוד" onTap={() => this.run(() => database.removeDoubleTasks())} />
          <Button look="plain" text="הפעלת מטלות לימוד" onTap={() => this.#rebuildCurriculum()} />
          <Button look="plain" text="הפעלת מד אוץ" onTap={() => this.run(() => database.repairMileageDates())} />
        </FieldSet>
      </Form>,
    );
  }

  /** Does a backup under the mask, and says what came of it. */
  async #tellBackup(work: () => Promise<string>, mask?: string): Promise<void> {
    // Starts as the failure, so a rejected backup leaves the text as it is and only a finished one
    // replaces it.
    let outcome = 'הגיבוי נכשל';
    const attempt = async () => {
      // The error is caught in here, before run can see it; otherwise run would tell of the
      // failure too, and the user would get two messages for one backup.
      outcome = await work().catch((error) => {
        console.error('The backup failed', error);
        return outcome;
      });
    };
    // Without a text of its own the option is left out altogether, which leaves run to its default
    // mask.
    await this.run(attempt, mask ? { mask } : {});
    await alert('גיבוי', outcome);
  }

  #backUp(): Promise<void> {
    return this.#tellBackup(async () => {
      await backupRestoreManager.sendBackup();
      return 'גיבוי הצליח';
    });
  }

  #backUpLocally(): Promise<void> {
    return this.#tellBackup(async () => {
      // The wait comes before the copy is made, with the long COPYING text on the mask throughout.
      // The path that saveLocalCopy returns goes on the second line of the message.
      await logger.sleep(drawWait());
      return `הגיבוי נשמר תחת הנתיב הבא:\n${await backupRestoreManager.saveLocalCopy()}`;
    }, COPYING);
  }

  async #refreshSettings(): Promise<void> {
    // Stays false when the run fails before it is assigned, so that case is told as well. Success
    // is silent.
    let isFresh = false;
    await this.run(async () => {
      isFresh = await settingsManager.restoringSystemSettings();
    });
    if (!isFresh) await alert('כשלון', 'העדכון נכשל, נסה שוב');
  }

  async #transferStudents(): Promise<void> {
    const vehicles = vehiclesManager.getVehiclesForPicker();
    const source = await chooseFromList(vehicles, { title: 'רכב ישן' });
    // Compares by identity, which works because the chosen value is one of the objects in this
    // same array.
    const others = vehicles.filter(({ value }) => value !== source);
    const destination = source && (await chooseFromList(others, { title: 'רכב חדש' }));
    // Empty when either of the two lists was closed without a choice; nothing has been changed by
    // then.
    if (!destination) return;
    this.fire(
      new controllerEvents.TransferStudentsRequested({
        sourceVehicle: source.id,
        destinationVehicle: destination.id,
      }),
    );
  }

  /** Asks from where and to where, and says when it is done; a failure is told in its place. */
  async #transfer<V>(
    options: readonly SelectOption<V>[],
    transfer: (source: V, destination: V) => Promise<unknown>,
  ): Promise<void> {
    // With nothing to choose from, the tap ends here without a message.
    if (!options.length) return;
    const source = await chooseOption(options, { title: 'מקור' });
    const destination = source && (await chooseOption(options, { title: 'יעד' }));
    // The run resolves to something falsy after a failure it has already told, so success is
    // announced only when the transfer went through.
    if (destination && (await this.run(() => transfer(source, destination)))) await alert('הצלחה', 'בוצע בהצלחה');
  }

  #transferTests(): Promise<void> {
    const testers = getDataForSelectFromStore(testersManager.getTesters(), (tester) => tester.getFormattedName());
    return this.#transfer(testers, (source, destination) => testersManager.transferTests(source, destination));
  }

  async #transferExpensesByType(): Promise<void> {
    const types = await expensesManager.loadExpenseTypesByConfig();
    // The map makes a new array, so sorting it leaves the loaded records in their own order.
    const options = types.records.map((type) => ({ text: type.name, value: type })).sort(byOrder);
    return this.#transfer(options, (source, destination) => expensesManager.transferExpenses(source, destination));
  }

  async #transferExpensesBySupplier(): Promise<void> {
    const suppliers = await suppliersManager.loadSuppliersByConfig({ associations: { person: {} } });
    const options = suppliers.records
      .map((supplier) => ({ text: supplier.getFormattedName(), value: supplier }))
      .sort(byOrder);
    return this.#transfer(options, (source, destination) => suppliersManager.transferExpenses(source, destination));
  }

  async #reportErrors(): Promise<void> {
    // Goes without run, so the resolved value alone decides between the two messages.
    if (await logger.sendLogsToServer()) await alert('הצלחה', 'דו"ח נשלח');
    else await alert('שגיאה', 'הדיווח נכשל, בדוק את החיבור לאינטרנט');
  }

  async #rebuildCurriculum(): Promise<void> {
    const question = 'דרגות הרישיון ומטלות הלימוד יחזרו להיות כפי שהיו בהתקנה. התקדמות התלמידים תישמר. להמשיך?';
    // Asked before the run starts, so the mask covers only the rebuilding and a refusal touches
    // nothing.
    if (await confirm('מטלות לימוד', question)) await this.run(() => database.rebuildCurriculum());
  }
}
