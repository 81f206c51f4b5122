/*
 * Shows the price agreements as a table whose rows can be moved, filtered by activity, edited and
 * deleted. Loading first clears away agreements without prices and then reads the rest by
 * orderIndex. Adding and editing both pass through edit, which writes the present order back
 * before the request goes out. The remaining overrides supply the base screen with a row's
 * actions, the conditions of a deletion and the closing event.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import type { BusEvent } from '../../core/events/event';
import { agreementsManager } from '../../managers/AgreementsManager';
import { settingsManager } from '../../managers/SettingsManager';
import type { Agreement } from '../../model/Agreement';
import type { RecordStore } from '../../platform/RecordStore';
import { alert, Button, SegmentedButton } from '../../platform/ui';
import { OrderedListScreen } from '../../ui/OrderedListScreen';
import { activityOf } from '../../ui/people';
import { agreementTypes } from './clauses';
import { showStudents } from './showStudents';
import './AgreementsList.css';

const { AgreementCreationRequested, AgreementEditRequested, AgreementsListEdited } = controllerEvents;

/** What is shown, by the number under which the user's choice is stored. */
const states = ['active', 'inactive', 'all'];

const STUDENTS_HELP = 'לחיצה על הכפתור מציגה את התלמידים שמשוייכים להסכם זה';

/** The school's price agreements, in the order in which they are offered. */
export class AgreementsList extends OrderedListScreen<Agreement> {
  static override readonly tag: string = 'agreements-list';

  protected override readonly columns = [
    {
      title: 'תאור',
      width: '36%',
      field: 'description',
      main: true,
      renderer: ({ description, isDefault }: Agreement) => [
        description,
        isDefault ? <span class="default-agreement">ברירת מחדל</span> : undefined,
      ],
    },
    {
      title: 'צורה',
      width: '12%',
      value: ({ agreementType }: Agreement) => agreementTypes.find(({ value }) => value === agreementType)?.text,
    },
    { title: 'מחיר', width: '12%', field: 'agreementPrice' },
    {
      title: 'אורך שיעור',
      width: '16%',
      field: 'lessonDuration',
      renderer: ({ lessonDuration }: Agreement) => `${lessonDuration} דקות`,
    },
    { title: 'סטטוס', width: '12%', value: activityOf },
    {
      title: '',
      width: '12%',
      main: 'end',
      renderer: (agreement: Agreement) => (
        <Button
          icon="User-Group"
          look="plain"
          ariaLabel="תלמידים"
          title={STUDENTS_HELP}
          onTap={() => void this.run(() => showStudents(agreement), { mask: false })}
          onHold={() => void alert('הסבר', STUDENTS_HELP)}
        />
      ),
    },
  ] as const;

  protected override build(): void {
    this.title = 'רשימת הסכמים';
    this.addButtonVisible = true;
    super.build();
    const filter = this.get(SegmentedButton, 'states');
    // The setting holds an index into states: 1 gives 'inactive', and a number outside 0 to 2
    // falls back to 'all'.
    filter.pressed = states[settingsManager.getUserSetting('agreementListDisplayFilter')] ?? 'all';
    // Attached after the stored choice has been put in, so restoring it doesn't store it again. A
    // button that is released is passed over, since only the pressed one is the choice.
    filter.on('toggle', (_group, { name }, pressed) => {
      const chosen = states.indexOf(name);
      if (pressed) void this.run(() => settingsManager.setUserSetting('agreementListDisplayFilter', chosen));
    });
  }

  protected override async load() {
    // Goes first, so that agreements without prices aren't in the list that is read next. A draft
    // still open in its editor can lose its row here, and the editor stores it again.
    await agreementsManager.deleteAgreementsWithoutPrices();
    return agreementsManager.loadAgreementsByConfig({ fields: { order: { orderIndex: 'asc' } } });
  }

  protected override isActive({ isActive }: Agreement): boolean {
    return isActive === 1;
  }

  protected override actions(agreement: Agreement) {
    const { id: agreementId } = agreement;
    return [
      ...this.moves(agreement),
      { text: 'מחק', icon: 'trash', tap: () => this.delete(agreement) },
      { text: 'ערוך', icon: 'edit', tap: () => this.edit(new AgreementEditRequested({ agreementId })) },
    ];
  }

  protected override deletion({ isDefault }: Agreement) {
    // Being the default is named as the reason even when students belong to the agreement too,
    // since that mark has to be moved first.
    const message = isDefault
      ? 'הסכם זה הוא ברירת המחדל יש לקבוע תחילה הסכם ברירת מחדל אחר'
      : 'לא ניתן למחוק הסכם זה המשוייכים אליו תלמידים';
    return {
      refusal: { title: 'שגיאה', message },
      // The default counts as in use without asking the manager, so it can't be deleted even when
      // no student belongs to it.
      isInUse: (id: number) => isDefault === 1 || agreementsManager.isInUse(id),
      question: 'האם את/ה בטוח שברצונך למחוק את ההסכם?',
      delete: (id: number) => agreementsManager.deleteAgreement(id),
    };
  }

  /** The list is loaded anew after an editor, so moves are stored before it. */
  protected override async edit(request: BusEvent): Promise<void> {
    // Without loaded records there is no order to store, and the request goes out directly.
    if (this.records) await this.saveOrder(this.records);
    super.edit(request);
  }

  protected override addItem() {
    // Goes through edit rather than straight to the editor, so that moves are stored before a new
    // agreement is begun.
    return this.edit(new AgreementCreationRequested());
  }

  protected override saveOrder(agreements: RecordStore<Agreement>) {
    return agreementsManager.saveAllAgreementsWithoutAssociations(agreements);
  }

  protected override completion() {
    return new AgreementsListEdited();
  }
}
