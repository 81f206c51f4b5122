/*
 * Shows a panel that sums up the open format files just made: whose they are, where they were
 * sent, their period, and how many records of each kind they hold. The table goes by the fixed
 * list of kinds, which gives the order and the descriptions, while the numbers come from the
 * summary.
 */
import { CERTIFICATE_NUMBER } from '../../core/Constants';
import type { OpenFormatSummary } from '../../managers/reports/moneyReports';
import { settingsManager } from '../../managers/SettingsManager';
import { fromSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { create } from '../../platform/ui/Component';
import { Panel } from '../../platform/ui/Panel';
import './openFormatSummary.css';

/** The kinds of records that a file may hold; it always has the first and the last. */
const kinds = [
  ['A100', 'רשומת פתיחה'],
  ['B110', 'חשבון בהנהלת חשבונות'],
  ['C100', 'כותרת מסמך'],
  ['D110', 'פרטי מסמך'],
  ['D120', 'פרטי קבלות'],
  ['M100', 'פריטים במלאי'],
  ['Z900', 'רשומת סגירה'],
] as const;

/**
 * The summary holds its times in seconds, so they become dates before they are formatted; 'dmY'
 * gives 01012025 for 1 January 2025.
 */
const on = (seconds: number, pattern: string) => formatDate(fromSeconds(seconds), pattern);

/** Tells the user what the files hold that were made, as the tax authority wants it shown. */
export function showOpenFormatSummary({ teacher, dateFrom, dateTo, inf }: OpenFormatSummary): void {
  const { idNum, firstName, lastName } = teacher.Person;
  // The opening and closing records are there once in each file, so they start at 1; inf is spread
  // last and would win if it had a number of its own for them.
  const counts = { A100: 1, Z900: 1, ...inf };
  // A kind without records has no row: a count that is 0 or missing fails the test for more than
  // 0. With D110: 3 and B110: 0 the rows are A100 with 1, D110 with 3 and Z900 with 1. Other
  // fields of inf, such as date, never reach the table, since only codes from kinds are looked up.
  create(Panel, {
    title: 'הפקת קבצים במבנה אחיד',
    width: '23.5em',
    height: '30em',
    class: 'open-format-summary',
    children: (
      <>
        <p>{`עבור:\nמספר עוסק מורשה: ${idNum}\nשם בית העסק: ${firstName} ${lastName}`}</p>
        <p>{`ביצוע ממשק פתוח הסתיים בהצלחה\nהנתונים נשלחו לכתובת אימייל: ${settingsManager.getUserSetting('myEmail')}`}</p>
        <p>{`טווח התאריכים: מתאריך: ${on(dateFrom, 'dmY')}\nועד תאריך: ${on(dateTo, 'dmY')}`}</p>
        <p>פירוט סך סוגי הרשומות שנוצרו בקובץ BKMVDATA.TXT:</p>
        <table>
          <thead>
            <tr>
              <th>קוד רשומה</th>
              <th>תיאור רשומה</th>
              <th>סך רשומות</th>
            </tr>
          </thead>
          <tbody>
            {kinds
              .filter(([code]) => counts[code] > 0)
              .map(([code, description]) => (
                <tr>
                  <td>{code}</td>
                  <td>{description}</td>
                  <td>{counts[code]}</td>
                </tr>
              ))}
          </tbody>
        </table>
        <p>
          {`הנתונים הופקו באמצעות תוכנת טמריקס, מספר תעודת הרישום: ${CERTIFICATE_NUMBER}\nבתאריך: ${on(inf.date, 'd/m/Y')} בשעה: ${on(inf.date, 'H:i')}`}
        </p>
      </>
    ),
  }).show();
}
