/*
 * Supplies what the printed strips have in common: two ways to write a date, the opening with the
 * print date and the teacher's details, and the closing with the producer's. A caller picks a way
 * of writing dates and passes it to the opening, so the print date matches the rest of its
 * document.
 */
import { PRODUCER } from '../../core/Constants';
import { getHebrewDate } from '../../core/hebrewDate';
import type { LoadConfig } from '../../data/loadConfig';
import type { Teacher } from '../../model/Teacher';
import { fromSeconds, toSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { settingsManager } from '../SettingsManager';
import { teachersManager } from '../TeachersManager';
import { DASHES, STARS, unbroken } from './paper';

/**
 * Takes seconds since the epoch, not the milliseconds of a `Date`.
 */
export type WriteDay = (seconds: number) => string;

export const writeDay: WriteDay = (seconds) => formatDate(seconds, 'd/m/Y');

/** With the Hebrew date, for those who want it. */
export const writeBothDays: WriteDay = (seconds) => {
  // Read at each call, so a changed setting applies to the next date written.
  const wantsHebrew = settingsManager.getUserSetting('showHebrewDate') === 1;
  // The spaces inside the brackets are made unbreakable, so a long line can break before the
  // Hebrew date but not within it.
  return writeDay(seconds) + (wantsHebrew ? ` ${unbroken(`(${getHebrewDate(fromSeconds(seconds))})`)}` : '');
};

/**
 * The person is loaded along with the teacher, since the lines below need nothing else.
 */
const ACTIVE: LoadConfig<typeof Teacher> = {
  associations: { person: {} },
  fields: { conditions: { isActive: { equals: 1 } } },
};

/** Who issues what is printed: the first of the teachers. */
async function teacherLines(): Promise<string[]> {
  const person = (await teachersManager.loadTeachersByConfig(ACTIVE)).first()?.person;
  // Without an active teacher a single empty line still parts the print date from what follows.
  if (!person) return [''];
  const phone = person.getFormattedCellPhone();
  return [
    '',
    person.getFormattedName(),
    ...(person.address ? [person.address] : []),
    ...(phone ? [`טלפון: ${phone}`] : []),
    `ע.מ.: ${person.idNum}`,
    '',
  ];
}

/** What every strip begins with. */
export const opening = async (write: WriteDay): Promise<string[]> => [
  STARS,
  `תאריך הדפסה: ${write(toSeconds(new Date()))}`,
  ...(await teacherLines()),
];

/** What every strip ends with. */
export const closing = (): string[] => [
  DASHES,
  'הופק באמצעות:',
  PRODUCER.name,
  `טלפון ${PRODUCER.phone}`,
  STARS,
  '',
  '',
];
