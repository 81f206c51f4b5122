import { calendarColorRulesManager } from '../managers/CalendarColorRulesManager';
import type { CalendarItem, DetailName, IconDetailField } from '../model/kinds/CalendarItem';
import { Test } from '../model/Test';
import { Component, type ComponentEvents, create } from '../platform/ui/Component';
import { readDetail, showValue } from '../platform/ui/details/details';
import { icon } from '../platform/ui/icons';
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

/** What stands beside the details, or is worked out on the sheet that a tap opens. */
const ELSEWHERE = new Set<DetailName | undefined>(['status', 'whatsApp', 'phone', 'balance']);

/** What a pickup place says while there is none. */
const UNSET = '(...)';

/** Words for what only an icon says. */
const WORDS: Readonly<Partial<Record<DetailName, string>>> = {
  student: 'תלמיד',
  price: 'מחיר',
  duration: 'משך',
  labelText: 'מסמך',
  print: 'הודפס',
  vehicle: 'רכב',
  teacher: 'מורה',
  studentInvoice: 'חשבונית קבלה',
  pickupPlace: 'מקום איסוף',
  result: 'תוצאה',
  otherStudent: 'תלמיד',
  teacherTester: 'בוחן',
  clientInvoice: 'חשבונית',
  licenseCategory: 'קטגורית רישיון',
  noStudent: 'תלמיד',
  coronaVaccine: 'מחוסן',
};

function getKindClass(item: CalendarItem): string {
  if (!(item instanceof Test)) return item.getModelName().toLowerCase();
  if (item.isInternal) return 'internalTest';
  return item.isEmptyTest() ? 'emptyTest' : 'test';
}

function drawField(field: IconDetailField, value: unknown, role = ''): Node {
  const { name, label, icon: picture } = field;
  const text = (<span style={field.style ?? ''}>{showValue(value)}</span>) as HTMLElement;
  const detail = (<span class="icon-detail" title={label ?? (name && WORDS[name]) ?? ''} />) as HTMLElement;
  if (name) detail.dataset.name = name;
  if (field.modelFuncName) detail.dataset.link = field.modelFuncName;
  if (role) detail.dataset.role = role;
  // The icon of just any student says nothing; a birthday's does.
  if (picture && picture !== 'None' && picture !== 'User-Group') detail.append(icon(picture));
  if (text.hasChildNodes()) detail.append(text);
  return detail;
}

/** The tile of a calendar item, in the colours of its kind or of the rule that fits it. */
export class CarouselItemBodyEntry extends Component {
  static override readonly tag: string = 'calendar-carouselitembodyentry';
  declare readonly events: ComponentEvents & {
    entryTapped: [item: CalendarItem];
    /** A tap on the status. */
    entryActionTapped: [item: CalendarItem];
    /** A tap on one of the details, which all belong to one button. */
    entryFieldTapped: [field: DetailName, item: CalendarItem];
  };

  showEntryDetails = false;
  /** Lets taps through to what lies below. */
  transparentTap = false;
  #entry: CalendarItem | null = null;
  #kindClass = '';
  #face: HTMLButtonElement | undefined;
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

  /** What the tile tells of an item. */
  protected getFields(item: CalendarItem): readonly IconDetailField[] {
    return item.getFieldsForNewIconDetailPanel();
  }

  /** A tap anywhere but on the status. */
  protected onTap(target: Element, item: CalendarItem): void {
    const detail = target.closest<HTMLElement>('[data-name]');
    if (detail) this.emit('entryFieldTapped', detail.dataset.name as DetailName, item);
    else this.emit('entryTapped', item);
  }

  /** Name and price stand on the first line, all else below them. */
  #drawDetails(item: CalendarItem): void {
    if (!this.#face) return;
    if (this.#action) this.#action.entry = item;
    const titles: Node[] = [];
    const sums: Node[] = [];
    const others: Node[] = [];
    for (const field of this.getFields(item)) {
      const value = field.tapFunc ? '' : readDetail(item, field);
      if (ELSEWHERE.has(field.name) || value === UNSET) continue;
      if (TITLES.has(field.modelField)) titles.push(drawField(field, value, 'title'));
      else if (SUMS.has(field.modelField)) sums.push(drawField(field, value, 'sum'));
      else others.push(drawField(field, value));
    }
    this.#face.replaceChildren(<span>{titles}</span>, ...sums, <span class="calendar-entrydetails">{others}</span>);
  }

  protected override build(children: Node[]): void {
    if (this.showEntryDetails) {
      this.#face = (<button type="button" class="calendar-entryface" />) as HTMLButtonElement;
      this.#action = create(CarouselItemBodyEntryAction, {
        onEntryActionTapped: (item) => this.emit('entryActionTapped', item),
      });
      this.append(this.#action, this.#face);
    }
    this.append(...children);
    this.refresh();
    this.addEventListener('click', (event) => {
      if (this.transparentTap) return;
      event.stopPropagation();
      if (this.#entry) this.onTap(event.target as Element, this.#entry);
    });
  }
}
