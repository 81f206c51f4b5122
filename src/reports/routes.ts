/*
 * Ties three report events to what happens when they are raised: a menu of reports, the screen
 * that sends invoices to the accountant, and the student movements report. The first two are gated
 * by checks on the network and on addresses kept in the settings, and a failed check ends the
 * request with undefined. The third hands its request straight to the router.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { validateEmailFormat } from '../core/Validation';
import { settingsManager } from '../managers/SettingsManager';
import { isPhone } from '../platform/phone/device';
import { askInPanel } from '../platform/ui/askInPanel';
import { create } from '../platform/ui/Component';
import { alert } from '../platform/ui/messageBox';
import { MenuSelectionPanel } from '../platform/ui/pickers/MenuSelectionPanel';
import type { Completion } from '../ui/ask';
import { requireNetwork } from '../ui/requireNetwork';
import { answers, opens } from '../ui/router/route';
import { type MenuAction, menu, movementsReport } from './menu';

const events = controllerEvents;

/** Whether an address in the settings can be written to; if not, the user is told. */
async function requireAddress(setting: 'myEmail' | 'accountantEmail', message: string): Promise<boolean> {
  // A valid address passes silently. Otherwise the alert is awaited first, so the caller gets its
  // false only once that promise settles.
  if (validateEmailFormat(settingsManager.getUserSetting(setting))) return true;
  await alert('שגיאה', message);
  return false;
}

const chooseReport = () =>
  askInPanel<MenuAction>((answer) =>
    create(MenuSelectionPanel<MenuAction>, {
      title: 'דוחות',
      width: isPhone() ? '14em' : '18em',
      height: '90%',
      data: menu,
      onSelect: answer,
    }),
  );

export const reportRoutes = [
  answers(events.GenerateReportRequested, async (_request, router): Promise<Completion> => {
    if (!(await requireNetwork())) return undefined;
    if (!(await requireAddress('myEmail', 'כתובת אי-מייל לא תקינה. נא לעדכן בהגדרות.'))) return undefined;
    const action = await chooseReport();
    // The answer is itself a function that takes the router. A falsy answer means there is nothing
    // to run.
    if (action) await action(router);
    return undefined;
  }),
  opens(events.SendInvoicesToAccountantRequested, {
    screen: () => import('./money/CreateInvoicesReport').then((file) => file.CreateInvoicesReport),
    // The checks run in this order and stop at the first that fails, so at most one address
    // message appears. The request passes through unchanged only when all three hold.
    before: async (request) =>
      (await requireNetwork()) &&
      (await requireAddress('accountantEmail', 'כתובת אי-מייל לא תקינה. נא לעדכן בהגדרות.')) &&
      (await requireAddress('myEmail', 'כתובת האי-מייל שלך לא תקינה. נא לעדכן בהגדרות.'))
        ? request
        : undefined,
    config: () => ({ sendInvoicesToAccountant: true }),
  }),
  answers(events.SendStudentMovementsRequested, (request, router) => router.open(movementsReport, request)),
];
