/*
 * Creates receipts for money from a sponsor; stored ones aren't loaded here. `load` joins the
 * sponsor to a blank receipt, `fill` shows the name and balance, and the shared document editor
 * handles payments, date and total. After storing, `conclude` may mail the receipt before closing.
 */
import { validateEmailFormat } from '../../core/Validation';
import { receiptsManager } from '../../managers/ReceiptsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { Receipt } from '../../model/Receipt';
import { SponsorReceipt } from '../../model/SponsorReceipt';
import { confirm, create, TextField } from '../../platform/ui';
import { sendSponsorReceiptViaEmail } from '../../ui/printOrMail';
import { confirmTotal } from './confirmTotal';
import { DocumentEditor } from './DocumentEditor';
import { newDocument } from './newDocument';

/** A new receipt for what a sponsor has paid. */
export class SponsorReceiptEditor extends DocumentEditor<SponsorReceipt> {
  static override readonly tag: string = 'sponsor-receipt-editor';

  sponsorId = 0;

  protected override readonly party = create(TextField, { name: 'sponsor', label: 'גוף מימון', disabled: true });
  /**
   * A plain field suffices, since a sponsor's receipt has one form: payment lines, no credit.
   */
  protected override readonly kind = { isInvoice: false, hasPayments: true, isCredit: false };
  protected override readonly confirmTotal = confirmTotal;

  protected override get owners() {
    return { 'גוף מימון': this.record?.sponsor };
  }

  protected override get names() {
    // Only the title differs; the wording for the previous number stays that of the base.
    return { ...super.names, title: 'קבלה גוף מימון' };
  }

  protected override async load() {
    const sponsor = await sponsorsManager.loadSponsorByIdAndConfig(this.sponsorId, { associations: { person: {} } });
    // A sponsor that can't be found gives no record, rather than a receipt for nobody.
    if (!sponsor) return undefined;
    const link = new SponsorReceipt();
    link.sponsor = sponsor;
    link.receipt = newDocument(Receipt);
    return link;
  }

  protected override async fill(link: SponsorReceipt): Promise<void> {
    await super.fill(link);
    this.party.value = link.sponsor!.getFormattedName();
    // Uses the sponsor's own balance, which has no second line for the document's day.
    await this.balance.showSponsor(this.sponsorId);
  }

  protected override save(link: SponsorReceipt) {
    return receiptsManager.saveSponsorReceipt(link);
  }

  protected override async conclude(link: SponsorReceipt): Promise<void> {
    // Without a well-formed address of the teacher, mailing isn't even offered.
    const canMail = validateEmailFormat(settingsManager.getUserSetting('myEmail'));
    if (canMail && (await confirm('הדפסה', 'האם לשלוח למייל את הקבלה?'))) {
      // The number is loaded before sending, because the mailed document shows it.
      await this.run(() => receiptsManager.loadReceiptNumber(link.getDocument()));
      await sendSponsorReceiptViaEmail(link);
    }
    // Reached whether or not the receipt was mailed: it is stored by now.
    this.complete();
  }
}
