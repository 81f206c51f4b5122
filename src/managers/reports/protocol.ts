/**
 * What the application and the report server say to each other. Each report is one POST to its path; the server lays
 * the report out and sends it to its recipients. Times are seconds since 1970, and 0 is none.
 */

/** Whom a report is for, each with an e-mail address. */
export type Role = 'teacher' | 'student' | 'school' | 'accountant' | 'professional' | 'sponsor' | 'client';
export type Recipients = { readonly [R in Role]?: string };

/** What every request carries beside the report's own members. */
export interface Frame {
  /** The application's, so that the server knows which members to expect. */
  version: string;
  /** Nobody for what goes to the vendor itself. */
  recipients: Recipients;
  /** The sender: the school's active teachers, or those that the report is about. */
  teachers: readonly object[];
}

/** What a member may hold. */
export interface Kinds {
  text: string;
  texts: readonly string[];
  number: number;
  numbers: readonly number[];
  flag: boolean;
  record: object;
  records: readonly object[];
}
export type Kind = keyof Kinds;
/** A member whose kind ends with a question mark may be missing. */
type Members = Readonly<Record<string, Kind | `${Kind}?`>>;

const span = { from: 'number', to: 'number' } as const;
/** What a report is limited to, in words. */
const caption = { caption: 'text' } as const;
const rows = { ...caption, rows: 'records' } as const;

/** Students' lists hold rows of values alone: `columns` names these for each list, once. */
const tables = { columns: 'record' } as const;

/** A receipt or an invoice: what it is, whose, and what for. */
const document = {
  type: 'text',
  document: 'record',
  party: 'record',
  items: 'records',
  isExempt: 'flag',
  /** The school's own words beneath it. */
  note: 'text',
} as const;
const issued = { ...document, asOriginal: 'flag' } as const;

const invoices = {
  ...span,
  studentInvoices: 'records',
  studentReceipts: 'records',
  incomeInvoices: 'records',
  incomeReceipts: 'records',
  clientInvoices: 'records',
  sponsorInvoices: 'records?',
  sponsorReceipts: 'records?',
} as const;

const payments = { ...span, ...rows } as const;

/** The reports by the names of their paths: what people call them, and their members. */
export const reports = {
  // Documents
  studentDocument: { title: 'מסמך כספי לתלמיד', members: issued },
  studentDocuments: { title: 'מסמכים כספיים לתלמיד', members: { documents: 'records' } },
  incomeDocument: { title: 'מסמך כספי ללקוח', members: issued },
  clientInvoice: { title: 'חשבונית הרצאות', members: issued },
  sponsorInvoice: { title: 'חשבונית לגוף מימון', members: issued },
  paymentDemand: { title: 'דרישת תשלום לגוף מימון', members: issued },
  sponsorReceipt: { title: 'קבלה לגוף מימון', members: issued },

  // Letters and forms
  newStudentLetter: { title: 'מכתב לתלמיד חדש', members: { student: 'record', letter: 'texts' } },
  leavingLetter: { title: 'מכתב עזיבה', members: { letter: 'texts' } },
  drivingAgreement: {
    title: 'הסכם לימוד נהיגה',
    members: { file: 'record', studentSignature: 'text', teacherSignature: 'text' },
  },
  testForm: { title: 'טופס טסט', members: { test: 'record', failureReasons: 'records' } },
  testOtherStudentsForm: {
    title: 'טופס מבחן פנימי לתלמיד אחר',
    members: { test: 'record', failureReasons: 'records', examiner: 'record' },
  },
  testMessage: { title: 'הודעה על טסט', members: { test: 'record', student: 'record', balance: 'number' } },

  // Money
  invoicesReport: { title: 'דו״ח חשבוניות', members: invoices },
  invoicesSpreadsheet: { title: 'גיליון חשבוניות', members: invoices },
  accountantReport: { title: 'דו״ח לרואה חשבון', members: invoices },
  accountantDetails: { title: 'דו״ח מפורט לרואה חשבון', members: invoices },
  vatReport: {
    title: 'דו״ח מע״מ',
    members: {
      ...caption,
      exempt: 'number',
      sales: 'number',
      salesTax: 'number',
      equipmentTax: 'number',
      otherTax: 'number',
      due: 'number',
    },
  },
  vatDetails: {
    title: 'פירוט דו״ח מע״מ',
    members: { ...caption, sales: 'records', equipment: 'records', other: 'records' },
  },
  incomeTaxReport: {
    title: 'דו״ח מס הכנסה',
    members: { ...caption, sales: 'records', exempt: 'number', percentages: 'records', socialSecurity: 'number' },
  },
  openFormat: {
    title: 'ממשק פתוח',
    members: { ...invoices, sponsorInvoices: 'records', sponsorReceipts: 'records' },
  },
  chequePayments: { title: 'תקבולים בשקים', members: payments },
  creditPayments: { title: 'תקבולים בכרטיסי אשראי', members: payments },
  appPayments: { title: 'תקבולים באפליקציות', members: payments },
  periodicBalance: {
    title: 'מאזן תקופתי',
    members: { ...span, ...rows, includeVat: 'flag', income: 'number', expenses: 'number', profit: 'number' },
  },
  expensesByType: { title: 'הוצאות לפי סוג הוצאה', members: payments },
  monthlySummary: {
    title: 'סיכום חודשי לשנה',
    members: { ...caption, year: 'number', includeVat: 'flag', months: 'records' },
  },

  // Diary
  dailyJournal: {
    title: 'יומן עבודה',
    members: { ...span, include: 'record', lists: 'record', students: 'records', mileage: 'records?', day: 'record?' },
  },
  mileage: {
    title: 'דו״ח מד אוץ',
    members: { month: 'number', year: 'number', vehicle: 'record', days: 'records' },
  },
  reservedEntries: { title: 'ארועים בסטטוס הזמנה', members: { until: 'number', rows: 'records' } },

  // Students
  studentCard: { title: 'כרטסת תלמיד', members: { ...tables, card: 'record' } },
  studentCards: { title: 'כרטסות תלמידים', members: { ...tables, cards: 'records' } },
  studentMovements: {
    title: 'פירוט תנועות',
    members: { ...span, ...tables, movements: 'record', showPrice: 'flag' },
  },
  movementsSpreadsheet: {
    title: 'גיליון תנועות תלמידים',
    members: {
      ...span,
      ...tables,
      movementTypes: 'numbers',
      movements: 'records',
      vehicles: 'records',
      showPrice: 'flag',
    },
  },
  studentBalances: { title: 'דו״ח יתרות תלמידים', members: { date: 'number', rows: 'records' } },
  studentsList: {
    title: 'דו״ח רשימת תלמידים',
    members: { ...rows, showAddress: 'flag', showPhone: 'flag', passed: 'number?' },
  },
  licensingOfficeList: { title: 'רשימת תלמידים לברוש', members: rows },
  studentData: { title: 'ריכוז נתוני תלמידים', members: { ...rows, passed: 'number?' } },
  studentDataSpreadsheet: { title: 'גיליון נתוני תלמידים', members: { ...rows, passed: 'number?' } },
  studentsWithoutEvent: { title: 'תלמידים ללא אירוע', members: rows },
  expiredDates: { title: 'תלמידים פגי תוקף', members: { ...rows, thresholds: 'record' } },
  birthdays: { title: 'דו״ח ימי הולדת', members: { ...span, rows: 'records' } },
  sponsorStudents: { title: 'תלמידי גוף מימון', members: { ...rows, sponsor: 'record' } },

  // Tests and curriculum
  tests: { title: 'דו״ח טסטים', members: { ...rows, columns: 'record' } },
  internalTests: { title: 'דו״ח מבחנים פנימיים', members: { ...rows, columns: 'record' } },
  testsOtherStudents: { title: 'מבחנים פנימיים לתלמידים אחרים', members: { ...rows, counts: 'records' } },
  testCandidates: { title: 'מועמדים לטסט', members: { ...rows, date: 'number' } },
  studyTasks: {
    title: 'משימות לימוד',
    members: {
      file: 'record',
      stages: 'records',
      percentage: 'number',
      teacherSignature: 'text',
      professional: 'record?',
    },
  },
  studySummary: {
    title: 'סיכום לימודים',
    members: {
      file: 'record',
      lessons: 'number',
      internalTest: 'record?',
      summary: 'record?',
      teacherSignature: 'text',
      professional: 'record?',
    },
  },
  taskDescription: { title: 'תיאור משימה', members: { student: 'record', name: 'text', description: 'text' } },

  // Card files
  clientCard: { title: 'כרטסת לקוח', members: { ...rows, party: 'record', balance: 'number' } },
  supplierCard: { title: 'כרטסת ספק', members: { ...rows, party: 'record' } },
  expenseTypeCard: { title: 'כרטסת סוג הוצאה', members: { ...rows, party: 'record' } },

  // To the vendor itself
  contactForm: { title: 'פנייה לתמיכה', members: { teacher: 'record', subject: 'text', content: 'text' } },
  directDebit: { title: 'בקשה להוראת קבע', members: { email: 'text' } },
} as const satisfies Readonly<Record<string, { title: string; members: Members }>>;

export type ReportName = keyof typeof reports;

type OptionalKeys<M> = { [K in keyof M]: M[K] extends `${string}?` ? K : never }[keyof M];
type ValueOf<K> = K extends `${infer Base}?`
  ? Base extends Kind
    ? Kinds[Base] | undefined
    : never
  : K extends Kind
    ? Kinds[K]
    : never;
type Values<M> = { -readonly [K in Exclude<keyof M, OptionalKeys<M>>]: ValueOf<M[K]> } & {
  -readonly [K in OptionalKeys<M>]?: ValueOf<M[K]>;
};
export type Content<N extends ReportName> = Values<(typeof reports)[N]['members']>;
export type DocumentContent = Values<typeof document>;

export const pathOf = (name: string) => `reports/${name}.php`;

/** What the server makes of a request. */
export interface Reply {
  status: 'ok' | 'error';
  /** What to tell the teacher. */
  message?: string | undefined;
}

/** What the files of the open format hold. */
export interface OpenFormatCounts {
  /** How many records of each type. */
  B110: number;
  C100: number;
  D110: number;
  D120: number;
  M100: number;
  /** When the files were made, in seconds. */
  date: number;
}
export interface OpenFormatReply extends Reply {
  /** Missing where the files were made, and no summary of them. */
  counts?: OpenFormatCounts;
}

/** Between the reply and the server's note on the delivery, which goes to the log. */
export const SEPARATOR = '\n--\n';
