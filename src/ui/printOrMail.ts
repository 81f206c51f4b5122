import { UserError } from '../core/UserError';
import { validateEmailFormat } from '../core/Validation';
import { incomesManager } from '../managers/IncomesManager';
import { invoicesManager } from '../managers/InvoicesManager';
import { receiptsManager } from '../managers/ReceiptsManager';
import { reportsManager } from '../managers/ReportsManager';
import * as configs from '../managers/reports/documentConfigs';
import { settingsManager } from '../managers/SettingsManager';
import type { Income } from '../model/Income';
import type { PersonRole } from '../model/PersonRole';
import type { SponsorReceipt } from '../model/SponsorReceipt';
import { StudentInvoice } from '../model/StudentInvoice';
import type { StudentReceipt } from '../model/StudentReceipt';
import { alert, ask, confirm } from '../platform/ui/messageBox';
import { requireNetwork } from './requireNetwork';
import { run } from './run';

type StudentDocument = StudentInvoice | StudentReceipt;

/** What printing and mailing need to know of documents of one kind. */
interface Kind<D> {
  partyOf: (document: D) => PersonRole | undefined;
  /** The title of the question whether the party gets a copy, and what is asked. */
  question: readonly [title: string, question: string];
  send: (document: D, sendToParty: boolean, asOriginal: boolean) => Promise<boolean>;
  save: (document: D) => Promise<unknown>;
  /** Some callers tell of the success themselves. */
  tellsOfSuccess: boolean;
}

const ofStudent: Kind<StudentDocument> = {
  partyOf: ({ student }) => student,
  question: ['מסמך אלקטרוני', 'האם לשלוח מסמך אלקטרוני לתלמיד?'],
  send: (document, sendToStudent, asOriginal) =>
    reportsManager.sendFinancialDocumentToStudent(document, { sendToStudent, asOriginal }),
  save: (document) =>
    document instanceof StudentInvoice ? invoicesManager.save(document) : receiptsManager.save(document),
  tellsOfSuccess: false,
};

const ofClient: Kind<Income> = {
  partyOf: ({ client }) => client,
  question: ['מסמך אלקטרוני', 'האם לשלוח מסמך אלקטרוני ללקוח?'],
  send: (income, sendToClient, asOriginal) =>
    reportsManager.sendFinancialDocumentForIncome(income, { sendToClient, asOriginal }),
  save: (income) => incomesManager.save(income),
  tellsOfSuccess: true,
};

const ofSponsor: Kind<SponsorReceipt> = {
  partyOf: ({ sponsor }) => sponsor,
  question: ['עותק אלקטרוני', 'האם לשלוח עותק אלקטרוני לגוף המימון?'],
  send: (receipt, sendToSponsor, asOriginal) =>
    reportsManager.sendReceiptToSponsor(receipt, { sendToSponsor, asOriginal }),
  save: (receipt) => receiptsManager.save(receipt),
  tellsOfSuccess: true,
};

interface Printable {
  isPrinted(): boolean;
  setPrinted(): void;
}

/** The receipt printer is still to come: nothing is printed, so nothing is marked. */
export const tellNoPrinter = () => alert('הדפסה', 'אין עדיין מדפסת');

/** For whatever is sent in answer to a question of a screen's own: a sponsor's documents, a task's description. */
export const tellWhetherSent = (isSent: boolean): Promise<void> =>
  isSent ? alert('הצלחה', 'המסמך נשלח') : alert('כשלון', 'ארעה בעיה בשליחת המסמך');

/** Resolves when the document has gone out and is marked, or the user has been told why not. */
async function mail<D extends Printable>(kind: Kind<D>, document: D, asOriginal: boolean): Promise<void> {
  const hasAddress = validateEmailFormat(kind.partyOf(document)?.person?.email ?? '');
  const [title, question] = kind.question;
  const sendToParty =
    hasAddress &&
    (await confirm(
      title,
      `${question} לידיעתך, שליחה במייל היא בנוסף למסמך שעלייך לתת ולא במקום. מחובתך להדפיס או לספק מסמך ידני מאושר`,
    ));
  let isSent = false;
  await run(async () => {
    isSent = await kind.send(document, sendToParty, asOriginal);
    if (!isSent || document.isPrinted()) return;
    document.setPrinted();
    await kind.save(document);
  });
  if (!isSent || kind.tellsOfSuccess) await tellWhetherSent(isSent);
}

/** Whether anything can be mailed; the user has been told why not. */
export async function canMail(): Promise<boolean> {
  if (!(await requireNetwork())) return false;
  if (validateEmailFormat(settingsManager.getUserSetting('myEmail'))) return true;
  await alert('שגיאה', 'כתובת האי-מייל שלך לא תקינה. נא לעדכן בהגדרות.');
  return false;
}

async function printOrMail<D extends Printable>(
  kind: Kind<D>,
  load: () => Promise<D | undefined>,
  asOriginal: boolean,
): Promise<void> {
  const choice = await ask({
    message: 'שליחת מסמך כספי',
    choices: [
      { text: 'למדפסת', value: 'print' },
      { text: 'למייל', value: 'mail' },
      { text: 'ביטול', value: undefined },
    ],
  });
  if (choice === 'print') return tellNoPrinter();
  if (choice !== 'mail' || !(await canMail())) return;
  let document: D | undefined;
  await run(async () => {
    document = await load();
    if (!document) throw new UserError('המסמך כבר אינו קיים');
  });
  if (document) await mail(kind, document, asOriginal);
}

/**
 * Lets the user print a document that was issued, or have it sent by e-mail; resolves when that is over, however it
 * ended. With `asOriginal` it goes out as "מקור" once more.
 */
export function handlePrintingOrSendingEmailForStudentFinancialDocument(
  documentId: number,
  modelClass: typeof StudentInvoice | typeof StudentReceipt,
  asOriginal = false,
): Promise<void> {
  const load = () =>
    modelClass === StudentInvoice
      ? invoicesManager.loadStudentInvoiceByIdAndConfig(documentId, configs.studentInvoice)
      : receiptsManager.loadStudentReceiptByIdAndConfig(documentId, configs.studentReceipt);
  return printOrMail<StudentDocument>(ofStudent, load, asOriginal);
}

/** The same for the document of an income. */
export function handlePrintingOrSendingEmailForClientFinancialDocument(
  incomeId: number,
  asOriginal = false,
): Promise<void> {
  return printOrMail(ofClient, () => incomesManager.loadIncomeByIdAndConfig(incomeId, configs.income), asOriginal);
}

export const printStudentDocument: (document: StudentDocument, asOriginal?: boolean) => Promise<void> = tellNoPrinter;
export const printClientDocument: (income: Income, asOriginal?: boolean) => Promise<void> = tellNoPrinter;

export const sendStudentDocumentViaEmail = (document: StudentDocument, asOriginal = false) =>
  mail(ofStudent, document, asOriginal);
export const sendClientDocumentViaEmail = (income: Income, asOriginal = false) => mail(ofClient, income, asOriginal);
export const sendSponsorReceiptViaEmail = (receipt: SponsorReceipt) => mail(ofSponsor, receipt, false);
