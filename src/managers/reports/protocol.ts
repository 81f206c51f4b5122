/**
 * What the application and the report server say to each other. Each report is one POST to its path; the server lays
 * the report out and sends it to the recipients. Times are seconds since 1970, names of days and months are Hebrew.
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
  /** The sender's letterhead: the school's active teachers, or those that the report is about. */
  teachers: readonly object[];
}

/** What a member may hold. */
export interface Kinds {
  text: string;
  number: number;
  flag: boolean;
  record: object;
  records: readonly object[];
  texts: readonly string[];
  'text?': string | null;
  'record?': object | null;
}
export type Kind = keyof Kinds;

/** The reports by the names of their paths: what people call them, and their members. */
export const reports = {
  contactForm: { title: 'פנייה לתמיכה', members: { teacher: 'record', subject: 'text', content: 'text' } },
} as const satisfies Record<string, { title: string; members: Readonly<Record<string, Kind>> }>;

export type ReportName = keyof typeof reports;
type Members<N extends ReportName> = (typeof reports)[N]['members'];
export type Content<N extends ReportName> = {
  -readonly [M in keyof Members<N>]: Members<N>[M] extends Kind ? Kinds[Members<N>[M]] : never;
};

export const pathOf = (name: string) => `reports/${name}.php`;

/** What the server makes of a request. */
export interface Reply {
  status: 'ok' | 'error';
  /** What to tell the teacher. */
  message?: string | undefined;
}

/** Between the reply and the server's note on the delivery, which goes to the log. */
export const SEPARATOR = '\n--\n';
