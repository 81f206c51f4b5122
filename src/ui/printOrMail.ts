/*
 * Sends financial documents out, by receipt printer or by e-mail, and marks them as printed once
 * they are out. What differs between documents of students, clients and sponsors is held in Kind
 * objects, so that one mail and one printDocument serve them all. The two handle functions ask for
 * the way first, then load the document, refuse it if it is cancelled, and pass it on. The other
 * exported senders skip those steps and take a document that is already loaded.
 */
import { UserError } from '../core/UserError';
import { validateEmailFormat } from '../core/Validation';
import { bluetoothPrinterManager, type PrintResult } from '../managers/BluetoothPrinterManager';
import { incomesManager } from '../managers/IncomesManager';
import { invoicesManager } from '../managers/InvoicesManager';
import { receiptsManager } from '../managers/ReceiptsManager';
import { reportsManager } from '../managers/ReportsManager';
import * as configs from '../managers/reports/documentConfigs';
import { settingsManager } from '../managers/SettingsManager';
import type { Income } from '../model/Income';
import type { PersonRole } from '../model/kinds/PersonRole';
import type { SponsorInvoice } from '../model/SponsorInvoice';
import type { SponsorReceipt } from '../model/SponsorReceipt';
import { StudentInvoice } from '../model/StudentInvoice';
import type { StudentReceipt } from '../model/StudentReceipt';
import { alert, ask, confirm } from '../platform/ui/messageBox';
import { print } from './print';
import { requireNetwork } from './requireNetwork';
import { run } from './run';

type StudentDocument = StudentInvoice | StudentReceipt;

/** What mailing needs to know of documents of one kind. */
interface Kind<D> {
  /**
   * May be undefined; the document is then still mailed, but no party is asked about or gets a
   * copy.
   */
  partyOf: (document: D) => PersonRole | undefined;
  /** The title of the question whether the party gets a copy, and what is asked. */
  question: readonly [title: string, question: string];
  /**
   * Answers false where sending failed, which keeps the document unmarked.
   */
  send: (document: D, sendToParty: boolean, asOriginal: boolean) => Promise<boolean>;
  save: (document: D) => Promise<unknown>;
  /** Some callers tell of the success themselves. */
  tellsOfSuccess: boolean;
}

/** Documents that the receipt printer prints too. */
interface PrintableKind<D> extends Kind<D> {
  /**
   * Answers a result code, not a boolean; print turns it into one and handles the failures.
   */
  print: (document: D, asOriginal: boolean) => Promise<PrintResult>;
}

/**
 * Serves invoices and receipts alike; only saving has to tell them apart.
 */
const ofStudent: PrintableKind<StudentDocument> = {
  partyOf: ({ student }) => student,
  question: ['מסמך אלקטרוני', 'האם לשלוח מסמך אלקטרוני לתלמיד?'],
  send: (document, sendToStudent, asOriginal) =>
    reportsManager.sendFinancialDocumentToStudent(document, { sendToStudent, asOriginal }),
  print: (document, asOriginal) => bluetoothPrinterManager.printStudentDocument(document, asOriginal),
  // The class of the document decides which manager saves it; whatever is not a StudentInvoice
  // goes to the receipts.
  save: (document) =>
    document instanceof StudentInvoice ? invoicesManager.save(document) : receiptsManager.save(document),
  tellsOfSuccess: false,
};

const ofClient: PrintableKind<Income> = {
  partyOf: ({ client }) => client,
  question: ['מסמך אלקטרוני', 'האם לשלוח מסמך אלקטרוני ללקוח?'],
  send: (income, sendToClient, asOriginal) =>
    reportsManager.sendFinancialDocumentForIncome(income, { sendToClient, asOriginal }),
  print: (income, asOriginal) => bluetoothPrinterManager.printIncome(income, asOriginal),
  save: (income) => incomesManager.save(income),
  tellsOfSuccess: true,
};

/**
 * Has no print, so the compiler refuses it wherever a PrintableKind is needed.
 */
const ofSponsor: Kind<SponsorReceipt> = {
  partyOf: ({ sponsor }) => sponsor,
  question: ['עותק אלקטרוני', 'האם לשלוח עותק אלקטרוני לגוף המימון?'],
  send: (receipt, sendToSponsor, asOriginal) =>
    reportsManager.sendReceiptToSponsor(receipt, { sendToSponsor, asOriginal }),
  save: (receipt) => receiptsManager.save(receipt),
  tellsOfSuccess: true,
};

const fromSponsorCard = ['מסמך אלקטרוני', 'האם לשלוח מסמך אלקטרוני לגוף מימון?'] as const;
/**
 * Differs from ofSponsor in the wording of the question alone.
 */
const ofSponsorCard: Kind<SponsorReceipt> = { ...ofSponsor, question: fromSponsorCard };
const ofBilledSponsor: Kind<SponsorInvoice> = {
  partyOf: ({ sponsor }) => sponsor,
  question: fromSponsorCard,
  // The manager takes the id here, not the document, and answers an object, from which success is
  // taken.
  send: async ({ id }, sendToSponsor, asOriginal) =>
    (await reportsManager.sendInvoiceToSponsor(id, { sendToSponsor, asOriginal, isDocument: true })).success,
  save: (invoice) => invoicesManager.save(invoice),
  tellsOfSuccess: true,
};

interface Printable {
  isCancelled(): boolean;
  isPrinted(): boolean;
  setPrinted(): void;
}

/** What comes out from now on is a copy. */
async function markAsPrinted<D extends Printable>({ save }: Kind<D>, document: D): Promise<void> {
  // A document that was printed before is not saved again, also when it goes out as an original
  // once more.
  if (document.isPrinted()) return;
  document.setPrinted();
  await save(document);
}

/** For whatever is sent in answer to a question of a screen's own: a sponsor's documents, a task's description. */
export const tellWhetherSent = (isSent: boolean): Promise<void> =>
  isSent ? alert('הצלחה', 'המסמך נשלח') : alert('כשלון', 'ארעה בעיה בשליחת המסמך');

/** Whether the document has gone out, and is marked; else the user has been told why not. */
async function mail<D extends Printable>(kind: Kind<D>, document: D, asOriginal: boolean): Promise<boolean> {
  // Without a valid address the question is skipped and sendToParty stays false, but the document
  // is sent all the same.
  const hasAddress = validateEmailFormat(kind.partyOf(document)?.person?.email ?? '');
  const [title, question] = kind.question;
  const sendToParty =
    hasAddress &&
    (await confirm(
      title,
      `${question} לידיעתך, שליחה במייל היא בנוסף למסמך שעלייך לתת ולא במקום. מחובתך להדפיס או לספק מסמך ידני מאושר`,
    ));
  // Set from within the callback, since the outcome is needed after run has ended; it stays false
  // if sending throws.
  let isSent = false;
  await run(async () => {
    isSent = await kind.send(document, sendToParty, asOriginal);
    // Follows the sending, so a document that was refused can still go out as an original later.
    if (isSent) await markAsPrinted(kind, document);
  });
  // Failure is told for every kind, success only where the kind says so; a student's document that
  // went out therefore brings no message.
  if (!isSent || kind.tellsOfSuccess) await tellWhetherSent(isSent);
  return isSent;
}

async function printDocument<D extends Printable>(
  kind: PrintableKind<D>,
  document: D,
  asOriginal: boolean,
): Promise<boolean> {
  // A function rather than a promise, because print calls it anew each time the user tries again.
  const isPrinted = await print(() => kind.print(document, asOriginal));
  if (isPrinted) await run(() => markAsPrinted(kind, document));
  return isPrinted;
}

/** Whether anything can be mailed; the user has been told why not. */
export async function canMail(): Promise<boolean> {
  // The network comes first, so a user who is offline hears of that and not of the address.
  if (!(await requireNetwork())) return false;
  if (validateEmailFormat(settingsManager.getUserSetting('myEmail'))) return true;
  await alert('שגיאה', 'כתובת האי-מייל שלך לא תקינה. נא לעדכן בהגדרות.');
  return false;
}

async function printOrMail<D extends Printable>(
  kind: PrintableKind<D>,
  load: () => Promise<D | undefined>,
  asOriginal: boolean,
): Promise<boolean> {
  // Cancelling gives undefined, which ends in the same false as a failed check.
  const choice = await ask({
    message: 'שליחת מסמך כספי',
    choices: [
      { text: 'למדפסת', value: 'print' },
      { text: 'למייל', value: 'mail' },
      { text: 'ביטול', value: undefined },
    ],
  });
  // Printing needs neither network nor address, so canMail is asked only for mail.
  if (!choice || (choice === 'mail' && !(await canMail()))) return false;
  let document: D | undefined;
  await run(async () => {
    const stored = await load();
    if (!stored || stored.isCancelled()) throw new UserError('המסמך בוטל או נמחק');
    // Assigned only after the check, so a missing or cancelled document leaves it undefined and
    // the answer is false.
    document = stored;
  });
  // Both functions take the same arguments, so the choice merely picks one of them.
  return document ? (choice === 'print' ? printDocument : mail)(kind, document, asOriginal) : false;
}

/**
 * Lets the user print a document that was issued, or have it sent by e-mail; answers whether it has gone out. With `asOriginal` it goes out as "מקור" once more.
 */
export function handlePrintingOrSendingEmailForStudentFinancialDocument(
  documentId: number,
  modelClass: typeof StudentInvoice | typeof StudentReceipt,
  asOriginal = false,
): Promise<boolean> {
  // Called only after the user has chosen, so cancelling costs no query and the state checked is
  // the one at that time.
  const load = () =>
    modelClass === StudentInvoice
      ? invoicesManager.loadStudentInvoiceByIdAndConfig(documentId, configs.studentInvoice)
      : receiptsManager.loadStudentReceiptByIdAndConfig(documentId, configs.studentReceipt);
  // The type is named because the two branches of load give different documents, which ofStudent
  // handles together.
  return printOrMail<StudentDocument>(ofStudent, load, asOriginal);
}

/** The same for the document of an income. */
export function handlePrintingOrSendingEmailForClientFinancialDocument(
  incomeId: number,
  asOriginal = false,
): Promise<boolean> {
  return printOrMail(ofClient, () => incomesManager.loadIncomeByIdAndConfig(incomeId, configs.income), asOriginal);
}

/**
 * Asks nothing beforehand and does not check for cancellation; the document must come with
 * whatever printing reads from it.
 */
export const printStudentDocument = (document: StudentDocument, asOriginal = false) =>
  printDocument(ofStudent, document, asOriginal);
export const printClientDocument = (income: Income, asOriginal = false) => printDocument(ofClient, income, asOriginal);

/**
 * Goes straight to mail, without canMail; a caller that wants the network and the teacher's own
 * address checked calls that first.
 */
export const sendStudentDocumentViaEmail = (document: StudentDocument, asOriginal = false) =>
  mail(ofStudent, document, asOriginal);
export const sendClientDocumentViaEmail = (income: Income, asOriginal = false) => mail(ofClient, income, asOriginal);
/**
 * Passes false for asOriginal, unlike the sender for the sponsor's card, which leaves that to its
 * caller.
 */
export const sendSponsorReceiptViaEmail = (receipt: SponsorReceipt) => mail(ofSponsor, receipt, false);
/** The same once more, from the sponsor's card. */
export const sendCardReceiptViaEmail = (receipt: SponsorReceipt, asOriginal: boolean) =>
  mail(ofSponsorCard, receipt, asOriginal);
export const sendSponsorInvoiceViaEmail = (invoice: SponsorInvoice, asOriginal: boolean) =>
  mail(ofBilledSponsor, invoice, asOriginal);
