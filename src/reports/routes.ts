import { controllerEvents } from '../core/events/controllerEvents';
import { opens } from '../ui/router/route';

const events = controllerEvents;

export const reportRoutes = [
  opens(events.GenerateReportRequested),
  opens(events.SendInvoicesToAccountantRequested),
  opens(events.SendStudentMovementsRequested, {
    config: ({ studentId, studentName }) => ({ studentId, studentName }),
  }),
];
