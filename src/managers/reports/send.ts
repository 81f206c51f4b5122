import { post } from '../../core/http';
import { logger } from '../../core/Log';
import { validateEmailFormat } from '../../core/Validation';
import { TAMRIX_VERSION } from '../../core/version';
import { settingsManager } from '../SettingsManager';
import { teachersManager } from '../TeachersManager';
import { type Content, type Frame, pathOf, type Reply, type ReportName, SEPARATOR } from './protocol';

/** Why a report didn't go out, as the user is told. */
export interface Refusal {
  title: string;
  message: string;
}
/** What came of a report: the server has taken it, or why not. */
export type ReportResult = true | Refusal;

/** Told again and again what part of the work is done, from 0 to 1. */
export type Progress = (part: number) => void;

export const FAILED: Refusal = { title: 'שגיאה', message: 'השליחה נכשלה' };
export const NO_CONNECTION: Refusal = {
  title: 'שגיאה',
  message: 'לא ניתן לשלוח את הדו״ח. אנא בדוק חיבור לאינטרנט'.replace('״', '"'),
};

/** How long the server may say nothing, in milliseconds: laying out a year of documents takes a while. */
const PATIENCE = 120_000;

/** A report's own members. Of the frame's, it goes to the teacher in the name of all active ones unless it says more. */
export type Gathered<N extends ReportName> = Content<N> & Partial<Frame>;

async function complete<N extends ReportName>({ recipients, teachers, ...content }: Gathered<N>) {
  const frame: Frame = {
    version: TAMRIX_VERSION,
    recipients: recipients ?? { teacher: settingsManager.getUserSetting('myEmail') },
    teachers: teachers ?? [...(await teachersManager.loadActiveTeachers())].map((teacher) => teacher.getData(true)),
  };
  const wrong = Object.values(frame.recipients).find((address) => !validateEmailFormat(address));
  if (wrong !== undefined) throw new Error(`"${wrong}" is no address`);
  return { ...content, ...frame };
}

/** The server may add a note on the delivery, for the log. */
function read(text: string): Reply {
  const [reply = '', note] = text.split(SEPARATOR);
  const answer = JSON.parse(reply) as Reply | null;
  if (answer?.status === 'ok') {
    if (note) logger.info(note, 'ReportsManager');
    return { status: 'ok' };
  }
  const message = answer?.message;
  return { status: 'error', message: typeof message === 'string' ? message : undefined };
}

/** Gathers a report and sends it. Whatever goes wrong on the way is logged, and answered as an error. */
export async function sendReport<N extends ReportName>(
  name: N,
  gather: () => Gathered<N> | Promise<Gathered<N>>,
): Promise<Reply> {
  try {
    return read(await post(pathOf(name), await complete(await gather()), { timeout: PATIENCE }));
  } catch (error) {
    logger.error(`The report "${name}" was not sent`, error, 'ReportsManager');
    return { status: 'error' };
  }
}
