/*
 * Issues one invoice to a sponsor for the entries of its students and for debts from their
 * agreements. Both kinds are turned into items of one shape and grouped by student for the user to
 * tick. On saving, the ticked items are split again into the two kinds of ids, and agreements with
 * nothing to pay are added unseen. A payment demand may be mailed once the invoice is stored.
 */
import { writePrice } from '../../core/money';
import type { BillableEntry } from '../../database/money/sponsors';
import type { AgreementDebt } from '../../database/prices/agreements';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { Person } from '../../model/Person';
import type { Sponsor } from '../../model/Sponsor';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import { formatDate } from '../../platform/formatDate';
import { confirm } from '../../platform/ui';
import { confirmTotal } from '../documents/confirmTotal';
import { newInvoice } from '../documents/newDocument';
import { sendPaymentDemand } from '../sponsors/sendPaymentDemand';
import type { Billable, BillableGroup } from './BillableItems';
import { BillingEditor } from './BillingEditor';

/**
 * One of the two ids is set, depending on where the item came from; saving tells the kinds apart
 * by that.
 */
interface Item extends Billable {
  studentEntryId?: number;
  studentFileAgreementId?: number;
}

/**
 * The position is the entry type, so the order matters: type 1 is a lesson, type 6 a discount. A
 * type beyond the list is written as nothing.
 */
const types = ['', 'שיעור', 'טסט', 'מבחן פנימי', 'תאוריה', 'חיוב', 'הנחה'];

/** The joiner keeps its parts on one line. */
const writePlate = (plate: number) =>
  plate ? [Math.floor(plate / 100_000), Math.floor((plate % 100_000) / 100), plate % 100].join('-\u2060') : '(ללא)';

/**
 * The prefix keeps entry 5 and agreement 5 apart, since ticks and prices are matched by id alone.
 * In the text, plate 1234567 is split into 12, 345 and 67.
 */
const ofEntry = ({ studentEntryId, start, price, entryType, licensePlate }: BillableEntry): Item => ({
  id: `entry ${studentEntryId}`,
  studentEntryId,
  price,
  text: `${formatDate(start, 'j/n/y H:i')}, ${writePrice(price)} , ${types[entryType] ?? ''} על ${writePlate(licensePlate)}`,
});

const ofDebt = ({ studentFileAgreementId, price }: AgreementDebt): Item => ({
  id: `agreement ${studentFileAgreementId}`,
  studentFileAgreementId,
  price,
  text: `${writePrice(price)} , חוב בגין הסכם`,
});

/** Bills a sponsor for what its students did, and for what is left to pay of their agreements. */
export class SponsorInvoiceEditor extends BillingEditor<SponsorInvoice, Item> {
  static override readonly tag: string = 'sponsor-invoice-editor';

  sponsor!: Sponsor;

  protected override get owners() {
    return { 'גוף מימון': this.sponsor };
  }

  protected override readonly instructions =
    'רשומות התלמידים יופיעו מתחת לשורה זו. שים לב: רשומות יופיעו רק אם הן שייכות לתיק לימוד שמשוייך לגוף המימון, רק אם הן בסטטוס בוצע, ורק אם לא הוצאה עבורן חשבונית בעבר';
  /** Agreements that cost nothing go along with the next invoice. */
  #free: readonly number[] = [];

  protected override build(): void {
    this.title = 'צור חשבונית גוף מימון';
    // Has to be set before any groups are shown, because the box for all is made along with them.
    this.items.titleForAll = 'כל התלמידים';
    super.build();
  }

  protected override load() {
    const link = new SponsorInvoice({ sponsorId: this.sponsor.id });
    link.invoice = newInvoice();
    return link;
  }

  protected override async loadGroups(limit: Date) {
    const entries = await sponsorsManager.loadStudentEntriesBySponsorUpToDate(this.sponsor.id, limit);
    // The limit isn't passed on here: debts are listed whatever day is chosen.
    const { debts, coveredLinks } = await sponsorsManager.loadStudentFileAgreementsBySponsor(this.sponsor.id);
    // Renewed with each load, including the one that checks for changes when the user confirms.
    this.#free = coveredLinks;
    // Keyed by student and not by name, so two students of the same name keep separate groups.
    const groups = new Map<number, BillableGroup<Item> & { items: Item[] }>();
    for (const one of [...entries, ...debts]) {
      const { studentId, firstName, nickName, lastName } = one;
      const title = new Person({ firstName, nickName, lastName }).getFormattedName();
      if (!groups.has(studentId)) groups.set(studentId, { title, items: [] });
      // Entries come before debts in the loop, and so within each group as well.
      groups.get(studentId)!.items.push('studentEntryId' in one ? ofEntry(one) : ofDebt(one));
    }
    return [...groups].sort(([a], [b]) => a - b).map(([, group]) => group);
  }

  protected override prepare() {
    return confirmTotal(this.items.total);
  }

  protected override save(link: SponsorInvoice) {
    // Items of the other kind have no such id and drop out.
    const ids = (name: 'studentEntryId' | 'studentFileAgreementId') =>
      this.items.ticked.map((item) => item[name]).filter((id) => id !== undefined);
    return sponsorsManager.createAndSaveSponsorInvoice(link, ids('studentEntryId'), [
      ...ids('studentFileAgreementId'),
      ...this.#free,
    ]);
  }

  protected override completion() {
    return undefined;
  }

  protected override async conclude({ id }: SponsorInvoice): Promise<void> {
    // The invoice is stored by now. Declining the mail leaves it as it is, and the screen
    // completes all the same.
    if (await confirm('הדפסה', 'האם לשלוח למייל דרישה לתשלום של החשבונית?')) await sendPaymentDemand(id);
    this.complete();
  }
}
