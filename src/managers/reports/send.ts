import { post } from '../../core/http';
import { logger } from '../../core/Log';
import { validateEmailFormat } from '../../core/Validation';
import { TAMRIX_VERSION } from '../../core/version';
import { settingsManager } from '../SettingsManager';
import { allDataOf, type Ids, loadTeachers } from './gathering';
import {
  type Content,
  type Frame,
  pathOf,
  type Recipients,
  type Reply,
  type ReportName,
  type Role,
  SEPARATOR,
} from './protocol';

/** Why a report didn't go out, as the user is told. */
export interface NotSent {
  title: string;
  message: string;
}
/** What came of a report: the server has taken it, or why not. */
export type ReportResult = true | NotSent;

/** Told again and again what part of the work is done, from 0 to 1. */
export type Progress = (part: number) => void;

export const FAILED: NotSent = { title: 'שגיאה', message: 'השליחה נכשלה' };
export const NO_DATA: NotSent = { title: 'אין נתונים', message: 'אין נתונים בתנאים הנבחרים' };
export const NO_CONNECTION: NotSent = {
  title: 'שגיאה',
  message: 'לא ניתן לשלוח את הדו"ח. אנא בדוק חיבור לאינטרנט',
};

/** How long the server may say nothing, in milliseconds: laying out a year of documents takes a while. */
const PATIENCE = 120_000;

/** A report's own members, and what differs from a report to the teacher in the name of all active ones. */
export type Gathered<N extends ReportName> = Content<N> & { recipients?: Recipients; teacherIds?: Ids };

/** Answers nothing where there is nothing to send. */
type Gather<N extends ReportName> = () => Gathered<N> | undefined | Promise<Gathered<N> | undefined>;

export const myEmail = () => settingsManager.getUserSetting('myEmail');

/** The teacher, and those of the others who are to have it too. */
export function teacherAnd(others: { readonly [R in Role]?: string | false }): Recipients {
  return {
    teacher: myEmail(),
    ...Object.fromEntries(Object.entries(others).filter(([, address]) => address !== false)),
  };
}

async function frame<N extends ReportName>(gathered: Gathered<N>): Promise<Content<N> & Frame> {
  const { recipients = { teacher: myEmail() }, teacherIds, ...content } = gathered;
  const wrong = Object.values(recipients).find((address) => !validateEmailFormat(address));
  if (wrong !== undefined) throw new Error(`"${wrong}" is no address`);
  const teachers = allDataOf(await loadTeachers(teacherIds));
  return { ...(content as Content<N>), version: TAMRIX_VERSION, recipients, teachers };
}

/** The server may add a note on the delivery, for the log. */
function read(text: string): Reply {
  const [reply = '', note] = text.split(SEPARATOR);
  const answer = JSON.parse(reply) as Reply | null;
  if (answer?.status !== 'ok') {
    const message = typeof answer?.message === 'string' ? answer.message : undefined;
    logger.error('The report server refused', message, 'ReportsManager');
    return { status: 'error', message };
  }
  if (note) logger.info(note, 'ReportsManager');
  return answer;
}

/** Gathers a report and sends it. Answers the reply, an error for whatever went wrong, or undefined for nothing to send. */
export async function send<N extends ReportName>(name: N, gather: Gather<N>): Promise<Reply | undefined> {
  try {
    const gathered = await gather();
    return gathered && read(await post(pathOf(name), await frame(gathered), { timeout: PATIENCE }));
  } catch (error) {
    logger.error(`The report "${name}" was not sent`, error, 'ReportsManager');
    return { status: 'error' };
  }
}

/** The same for a report that has a screen, which shows the user why it didn't go out. */
export async function report<N extends ReportName>(
  name: N,
  gather: Gather<N>,
  { nothing = NO_DATA, failed = FAILED }: { nothing?: NotSent; failed?: NotSent } = {},
): Promise<ReportResult> {
  const reply = await send(name, gather);
  return reply ? reply.status === 'ok' || failed : nothing;
}

/** The same where the caller has words of its own. */
export async function isSent<N extends ReportName>(name: N, gather: Gather<N>): Promise<boolean> {
  return (await send(name, gather))?.status === 'ok';
}
