/*
 * Maps each path to the handler that answers it. The server takes the first entry that fits,
 * comparing strings whole and testing patterns, so an earlier entry wins over a later one. Paths
 * are written without a leading slash, `/vendor/` or the vendor's name, which the server has cut
 * off by then. Handlers that read `party.data` prefer what was laid there and fall back to the
 * defaults.
 */
import { backupRoutes } from './backup.ts';
import { clearingRoutes } from './clearing.ts';
import { holidays, systemSettings, vatRanges } from './data.ts';
import { answerImport } from './import.ts';
import { type Handler, json } from './party.ts';
import { pdf } from './pdf.ts';
import { PRINTER } from './printer.ts';
import { reportRoutes } from './reports.ts';

/** What the vendor's servers offer, by path. */
export const routes: [string | RegExp, Handler][] = [
  ['data/import', answerImport],
  [
    'data/clients/getSystemSettings.php',
    ({ party }) =>
      json({
        vatRanges: JSON.stringify(party.data.get('vatRanges') ?? vatRanges),
        systemSettings: JSON.stringify(party.data.get('systemSettings') ?? systemSettings),
      }),
  ],
  ['data/clients/getHolidays.php', ({ party }) => json(party.data.get('holidays') ?? holidays())],
  [
    'reports/getNewStudentMessage.php',
    ({ party }) => {
      // Each letter is JSON inside JSON, so the reader must parse twice. With nothing laid, the
      // body is empty and not JSON at all.
      const letters = party.data.get('letters') as { male: unknown; female: unknown } | undefined;
      if (!letters) return { body: '' };
      return json({ male: JSON.stringify(letters.male), female: JSON.stringify(letters.female) });
    },
  ],
  ['log/sendLogs.php', () => json({ status: 'ok' })],
  ['services/sendWhatsapp.php', () => json({ status: 'ok' })],
  [PRINTER, () => json({ status: 'ok' })],
  ['online', () => ({ body: 'ok' })],
  ['portal/', () => ({ type: 'text/html; charset=utf-8', body: '<h1 dir="rtl">פורטל מורי הנהיגה</h1>' })],
  [/^reports\/\w+\.pdf$/, ({ path }) => ({ type: 'application/pdf', body: pdf(path.slice(8, -4)) })],
  ...backupRoutes,
  ...clearingRoutes,
  ...reportRoutes,
];
