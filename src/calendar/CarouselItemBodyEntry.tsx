import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { calendarColorRulesManager } from '../managers/CalendarColorRulesManager';
import { testOtherStudentsIncomesManager } from '../managers/TestOtherStudentsIncomesManager';
import type { CalendarItem, DetailName, IconDetailField } from '../model/CalendarItem';
import { Test } from '../model/Test';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { Component, type ComponentEvents, create } from '../platform/ui/Component';
import { NewIconDetailPanel } from '../platform/ui/details/NewIconDetailPanel';
import { CarouselItemBodyEntryAction } from './CarouselItemBodyEntryAction';
import './CarouselItemBodyEntry.css';

/** What names an item, and what it costs: these stand out from its other details. */
const TITLES = new Set<string | undefined>([
  'studentTextForCalendar',
  'otherStudentTextForCalendar',
  'meetingTextForCalendar',
  'subject',
  'clientTextForCalendar',
  'supplierTextForCalendar',
]);
const SUMS = new Set<string | undefined>(['price', 'priceTextForCalendar', 'sum']);

/** Details whose taps the body answers, with the words for what their icons say. */
const FIELDS: Readonly<Partial<Record<DetailName, string>>> = {
  student: 'תלמיד',
  balance: 'יתרה',
  price: 'מחיר',
  duration: 'משך',
  labelText: 'מסמך',
  print: 'הודפס',
  vehicle: 'רכב',
  teacher: 'מורה',
  entryTypeIcon: 'מספר הרשומות',
  studentInvoice: 'חשבונית קבלה',
  pickupPlace: 'מקום איסוף',
  result: 'תוצאה',
  otherStudent: 'תלמיד',
  teacherTester: 'בוחן',
  clientInvoice: 'חשבונית',
  whatsApp: 'התקשרות',
  phone: 'התקשרות',
  licenseCategory: 'קטגורית רישיון',
  noStudent: 'תלמיד',
};

function getKindClass(item: CalendarItem): string {
  if (!(item instanceof Test)) return item.getModelName().toLowerCase();
  if (item.isInternal) return 'internalTest';
  return item.isEmptyTest() ? 'emptyTest' : 'test';
}

/** The tile of a calendar item, in the colours of its kind or of the rule that fits it. */
export class CarouselItemBodyEntry extends Component {
  static override readonly tag: string = 'calendar-carouselitembodyentry';
  declare readonly events: ComponentEvents & {
    entryTapped: [item: CalendarItem];
    /** A tap on the status. */
    entryActionTapped: [item: CalendarItem];
    /** A tap on another detail. */
    entryFieldTapped: [field: DetailName, item: CalendarItem];
  };

  showEntryDetails = false;
  /** Lets taps through to what lies below. */
  transparentTap = false;
  #entry: CalendarItem | null = null;
  #kindClass = '';
  #details: NewIconDetailPanel<IconDetailField> | undefined;
  #action: CarouselItemBodyEntryAction | undefined;

  get entry(): CalendarItem | null {
    return this.#entry;
  }
  set entry(item: CalendarItem | null) {
    this.#entry = item;
    this.refresh();
  }

  /** Draws the item as it is now. */
  refresh(): void {
    const item = this.#entry;
    if (this.#kindClass) this.classList.remove(this.#kindClass);
    this.#kindClass = item ? getKindClass(item) : '';
    if (!item) return;
    this.classList.add(this.#kindClass);
    this.classList.toggle('cancelled', item.getEntry().isCancelledOrCancelledCharged());
    const rule = calendarColorRulesManager.getRuleForEntry(item);
    this.style.background = rule ? `#${rule.background}` : '';
    this.style.color = rule ? `#${rule.font}` : '';
    try {
      this.#drawDetails(item);
    } catch (error) {
      // One broken record must not hide the day.
      console.error(`${item.getModelName()} ${item.id} can't be shown`, error);
    }
  }

  #drawDetails(item: CalendarItem): void {
    const panel = this.#details;
    if (!panel) return;
    if (this.#action) this.#action.entry = item;
    panel.record = item;
    panel.fields = item.getFieldsForNewIconDetailPanel().filter(({ name }) => name !== 'status');
    panel.refresh();
    const labels = [...panel.children] as HTMLElement[];
    for (const [index, { name, label }] of panel.fields.entries()) {
      const shown = labels[index]!;
      shown.title = label ?? (name && FIELDS[name]) ?? (shown.textContent ? '' : 'פרטים');
    }
    const mark = (role: string, isIt: (field: IconDetailField) => boolean) => {
      const label = labels[panel.fields.findIndex(isIt)];
      if (label) label.dataset.role = role;
    };
    mark('title', ({ modelField }) => TITLES.has(modelField));
    mark('balance', ({ name }) => name === 'balance');
    mark('sum', ({ modelField }) => SUMS.has(modelField));
    mark('type', ({ name }) => name === 'entryTypeIcon');
    mark('contact', ({ name }) => name === 'whatsApp');
    mark('comment', ({ modelField }) => modelField === 'commentTextForCalendar');
    // The icon of just any student says nothing; a birthday's does.
    labels[panel.fields.findIndex(({ icon }) => icon === 'User-Group')]?.querySelector('.icon')?.remove();
  }

  #tapDetail({ name }: IconDetailField): void {
    const item = this.#entry;
    if (!item) return;
    const { CoronaSignatureRequested, TestOtherStudentIncomeRequested } = controllerEvents;
    if (!name) {
      this.emit('entryTapped', item);
    } else if (name === 'coronaSignature') {
      eventCentral.fire(this, new CoronaSignatureRequested({ entry: item, readOnly: true }));
    } else if (item instanceof TestOtherStudents && (name === 'price' || name === 'balance' || name === 'student')) {
      const incomeId = testOtherStudentsIncomesManager.getIncomeIdByTestOtherStudentsId(item.id);
      eventCentral.fire(this, new TestOtherStudentIncomeRequested({ testOtherStudentsId: item.id, incomeId }));
    } else if (name in FIELDS) {
      this.emit('entryFieldTapped', name, item);
    } else {
      console.error(`Unhandled field ${name}`);
    }
  }

  protected override build(children: Node[]): void {
    if (this.showEntryDetails) {
      this.#details = create(NewIconDetailPanel<IconDetailField>, {
        onLabelTapped: (field) => this.#tapDetail(field),
      });
      this.#action = create(CarouselItemBodyEntryAction, {
        onEntryActionTapped: (item) => this.emit('entryActionTapped', item),
      });
      this.append(this.#action, this.#details);
    }
    this.append(...children);
    this.refresh();
    this.addEventListener('click', (event) => {
      if (this.transparentTap) return;
      event.stopPropagation();
      if (this.#entry) this.emit('entryTapped', this.#entry);
    });
  }
}
