/*
 * Defines the side menu as data: which lines stand in which group, with which icon, and which
 * event class each line stands for. The lines are written grouped, and a flat list is derived from
 * them once, when the module loads, in which every entry names its own group. Nothing here raises
 * an event or filters the list; an entry meant for several teachers only carries a mark, which the
 * reader of the list has to heed.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import type { EventClass } from '../core/events/event';
import type { Texts } from '../core/languages/languages';

/**
 * Groups and lines take their names from the same set of menu texts, so a key without a text fails
 * type checking.
 */
type MenuKey = keyof Texts['menu'];

/**
 * Group and title are keys into the menu texts, not the words shown. The same key can serve as
 * both: 'vehicles' names a group and also the first line in it.
 */
export interface MenuEntry {
  group: MenuKey;
  title: MenuKey;
  icon: string;
  /**
   * The class itself, not an event, so the table holds no event instances.
   */
  request: EventClass;
  /** Shown only where more than one teacher is active. */
  forSeveralTeachers?: true;
}

/**
 * A short name that keeps the table below readable.
 */
const events = controllerEvents;

/**
 * The group is left out because the key under which a line stands supplies it.
 */
type Line = Omit<MenuEntry, 'group'>;

/**
 * Partial, because MenuKey also holds the keys of single lines, such as 'studentCreation', which
 * are no groups. The order of keys and lines is the order of the menu. The one line under calendar
 * becomes { group: 'calendar', title: 'oldCalendar', … } in the flat list.
 */
const groups: Partial<Record<MenuKey, readonly Line[]>> = {
  calendar: [{ title: 'oldCalendar', icon: 'calendar', request: events.OldCalendarRequested }],
  students: [
    { title: 'studentCreation', icon: 'Edit-User', request: events.StudentCreationRequested },
    { title: 'studentDetails', icon: 'Find-User', request: events.StudentEditRequested },
    { title: 'otherStudents', icon: 'Find-User', request: events.OtherStudentsListRequested },
    { title: 'monthlyTests', icon: 'Graduation-Cap', request: events.MonthlyTestsRequested },
    { title: 'agreements', icon: 'Handshake', request: events.AgreementsListScreenRequested },
    { title: 'generalMessages', icon: 'Chat', request: events.InstantTextListRequested },
    { title: 'messages', icon: 'Chat', request: events.MessagesRequested },
    { title: 'pickupPlaces', icon: 'Location', request: events.PickupPlacesListRequested },
  ],
  vehicles: [
    { title: 'vehicles', icon: 'Car', request: events.VehiclesListRequested },
    { title: 'mileage', icon: 'Speedometer', request: events.MileageEditRequested },
  ],
  incomesExpenses: [
    { title: 'incomes', icon: 'Download', request: events.IncomesListRequested },
    { title: 'InternalTestIncome', icon: 'Road', request: events.InternalTestIncomeRequested },
    { title: 'expenses', icon: 'Upload', request: events.ExpenseListRequested },
    { title: 'suppliers', icon: 'Truck-Filled', request: events.SuppliersListRequested },
    { title: 'clients', icon: 'Businessman', request: events.ClientsListRequested },
    { title: 'clientInvoice', icon: 'Report-Card', request: events.ClientInvoiceCreationRequested },
    { title: 'expenseTypes', icon: 'bag-diagonal-view', request: events.ExpenseTypesListRequested },
  ],
  financial: [
    { title: 'sendInvoicesToAccountant', icon: 'Sent', request: events.SendInvoicesToAccountantRequested },
    { title: 'reports', icon: 'Bill', request: events.GenerateReportRequested },
    { title: 'charts', icon: 'piechart', request: events.ChartsRequested },
    { title: 'queries', icon: 'Ask-Question', request: events.QueriesRequested },
  ],
  sponsors: [
    { title: 'sponsors', icon: 'User-Groups', request: events.SponsorsListScreenRequested },
    { title: 'sponsorInvoice', icon: 'Report-Card', request: events.SponsorInvoiceCreationRequested },
    { title: 'sponsorReceipt', icon: 'Shekel', request: events.SponsorReceiptCreationRequested },
  ],
  teachers: [
    { title: 'teachers', icon: 'Classroom', request: events.TeachersListRequested },
    { title: 'professionals', icon: 'Classroom', request: events.ProfessionalsListScreenRequested },
    { title: 'branches', icon: 'Classroom', request: events.BranchesListRequested, forSeveralTeachers: true },
  ],
  info: [
    { title: 'licenses', icon: 'Identity-Theft', request: events.LicenseListScreenRequested },
    { title: 'trafficRegulations', icon: 'Cancel-Subscription', request: events.TrafficRegulationsRequested },
    { title: 'legendIcons', icon: 'Question-Mark', request: events.IconsCalendarRequested },
  ],
  maintenance: [
    { title: 'settings', icon: 'services', request: events.EditSettingsRequested },
    { title: 'contactForm', icon: 'Message', request: events.ContactFormRequested },
    { title: 'managementTools', icon: 'Support', request: events.ManagementToolsRequested },
    { title: 'about', icon: 'Info', request: events.AboutRequested },
  ],
};

/** The side menu in its order, a line for each screen that it requests. */
export const menuEntries: readonly MenuEntry[] = Object.entries(groups).flatMap(([group, lines]) =>
  lines.map((line) => ({ group: group as MenuKey, ...line })),
);
