/*
 * Ties the request events of this area to the screens that answer them, gathered in one array. In
 * each entry screen imports a module on demand, config turns the event's data into the screen's
 * settings, before can replace or withdraw the request, and gone names the event that belongs to
 * an editor's end. An entry without config opens its screen with no recordId, which is how the
 * creation requests get an empty editor.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { teachersManager } from '../managers/TeachersManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import { alert } from '../platform/ui/messageBox';
import { chooseOption } from '../platform/ui/pickers/chooseOption';
import { opens } from '../ui/router/route';

const events = controllerEvents;

/**
 * These loaders are functions, so a module is fetched when its screen is first wanted and not when
 * the routes are read. Each has a name because two routes use it, one for creation and one for
 * editing; the screens with a single route import theirs in place.
 */
const vehicleEditor = () => import('./vehicles/VehicleEditor').then((file) => file.VehicleEditor);
const pickupPlaceEditor = () => import('./places/PickupPlaceEditor').then((file) => file.PickupPlaceEditor);
const teacherEditor = () => import('./teachers/TeacherEditor').then((file) => file.TeacherEditor);
const agreementEditor = () => import('./agreements/AgreementEditor').then((file) => file.AgreementEditor);
const professionalEditor = () => import('./professionals/ProfessionalEditor').then((file) => file.ProfessionalEditor);
const testerEditor = () => import('./testers/TesterEditor').then((file) => file.TesterEditor);

export const masterDataRoutes = [
  // Vehicles
  opens(events.VehiclesListRequested, {
    screen: () => import('./vehicles/VehiclesList').then((file) => file.VehiclesList),
  }),
  opens(events.VehicleCreationRequested, { screen: vehicleEditor, gone: events.VehicleEditedDestroyed }),
  opens(events.VehicleEditRequested, {
    screen: vehicleEditor,
    // The editor finds its record by recordId alone, so the event's own name for the id is
    // translated here. The creation route above leaves this out, and the editor then starts a new
    // record.
    config: ({ vehicleId }) => ({ recordId: vehicleId }),
    gone: events.VehicleEditedDestroyed,
  }),
  opens(events.VehicleVacationsRequested, {
    screen: () => import('./vacations/vacations').then((file) => file.VehicleVacations),
    config: ({ vehicleId }) => ({ recordId: vehicleId }),
  }),
  opens(events.MileageEditRequested, {
    screen: () => import('./mileage/DailyMileage').then((file) => file.DailyMileage),
    // Mileage needs a vehicle to be entered for. With none active the user gets a message, and
    // undefined takes the place of the request, so there is nothing left to open the screen with.
    before: async (request) => {
      if (vehiclesManager.getNumberOfActiveVehicles()) return request;
      await alert('שגיאה', 'אין רכבים פעילים במערכת');
      return undefined;
    },
  }),

  // Teachers and branches
  opens(events.TeachersListRequested, {
    screen: () => import('./teachers/TeachersList').then((file) => file.TeachersList),
  }),
  opens(events.TeachersVacationsRequested, {
    // Shares its module with the vacations of vehicles; the two differ in the class taken from it
    // and in whose id becomes the recordId.
    screen: () => import('./vacations/vacations').then((file) => file.TeacherVacations),
    config: ({ teacherId }) => ({ recordId: teacherId }),
  }),
  opens(events.TeacherCreationRequested, { screen: teacherEditor, gone: events.TeacherEditDestroyed }),
  opens(events.TeacherEditRequested, {
    screen: teacherEditor,
    // The request may come without a teacher, for instance from a place that knows none. The user
    // then picks one, and the choice is wrapped as { teacher } so that config can read it like the
    // original request. A picker left without a choice passes its empty result on.
    before: async (request) => {
      if (request.teacher) return request;
      const teacher = await chooseOption(await teachersManager.loadTeachersForPicker(), { title: 'בחר מורה' });
      return teacher && { teacher };
    },
    // Receives what before returned, not necessarily the event that was fired. The teacher's id is
    // enough, as the editor loads the record itself.
    config: ({ teacher }) => ({ recordId: teacher?.id }),
    gone: events.TeacherEditDestroyed,
  }),
  opens(events.BranchesListRequested, {
    screen: () => import('./branches/BranchesList').then((file) => file.BranchesList),
  }),
  opens(events.VehiclesTeacherEditRequested, {
    // The three assignment screens come from one module. This one starts from a teacher and lists
    // vehicles, so the recordId is a teacher's id; in the next two it is a branch's.
    screen: () => import('./branches/assignments').then((file) => file.VehiclesOfTeacher),
    config: ({ teacherId }) => ({ recordId: teacherId }),
  }),
  opens(events.VehiclesBranchesEditRequested, {
    screen: () => import('./branches/assignments').then((file) => file.VehiclesOfBranch),
    config: ({ branchId }) => ({ recordId: branchId }),
  }),
  opens(events.TeachersBranchesEditRequested, {
    screen: () => import('./branches/assignments').then((file) => file.TeachersOfBranch),
    config: ({ branchId }) => ({ recordId: branchId }),
  }),

  // Licences
  opens(events.LicenseListScreenRequested, {
    screen: () => import('./licenses/LicenseList').then((file) => file.LicenseList),
  }),
  opens(events.LicenseEditionRequested, {
    screen: () => import('./licenses/LicenseEditor').then((file) => file.LicenseEditor),
    config: ({ licenseId }) => ({ recordId: licenseId }),
    gone: events.LicenseEditViewDestroyed,
  }),

  // Agreements
  opens(events.AgreementsListScreenRequested, {
    screen: () => import('./agreements/AgreementsList').then((file) => file.AgreementsList),
  }),
  opens(events.AgreementCreationRequested, { screen: agreementEditor, gone: events.AgreementEditDestroyed }),
  opens(events.AgreementEditRequested, {
    screen: agreementEditor,
    config: ({ agreementId }) => ({ recordId: agreementId }),
    gone: events.AgreementEditDestroyed,
  }),
  opens(events.AgreementDateRangeEditRequested, {
    screen: () => import('./agreements/PriceRangesEditor').then((file) => file.PriceRangesEditor),
    // The recordId is a key put together from the third agreement field and the issue: 7 with
    // issue 3 gives 73, and 7 with issue 4 gives 74. Keys stay distinct as long as issue has a
    // single digit. The field is converted with Number first, and the other values are passed on
    // because the key alone doesn't carry them.
    config: ({ dateRangeOfAgreement, issue, agreementFields }) => ({
      // Two editors of one clause would store ranges that overlap.
      recordId: Number(agreementFields[2]) * 10 + issue,
      dateRangeOfAgreement,
      issue,
      agreementFields,
    }),
    gone: events.AgreementDateRangeDestroyed,
  }),

  // Professionals
  opens(events.ProfessionalsListScreenRequested, {
    screen: () => import('./professionals/ProfessionalsList').then((file) => file.ProfessionalsList),
  }),
  opens(events.ProfessionalCreationRequested, {
    screen: professionalEditor,
    gone: events.ProfessionalEditDestroyed,
  }),
  opens(events.ProfessionalEditRequested, {
    screen: professionalEditor,
    // Same editor as for creation; the id makes it load the stored professional and announce an
    // edit instead of a creation.
    config: ({ professionalId }) => ({ recordId: professionalId }),
    gone: events.ProfessionalEditDestroyed,
  }),

  // Pickup places and testers
  opens(events.PickupPlacesListRequested, {
    screen: () => import('./places/PickupPlacesList').then((file) => file.PickupPlacesList),
  }),
  opens(events.PickupPlaceCreationRequested, {
    screen: pickupPlaceEditor,
    gone: events.PickupPlaceEditViewDestroyed,
  }),
  opens(events.PickupPlaceEditionRequested, {
    screen: pickupPlaceEditor,
    config: ({ pickupPlaceId }) => ({ recordId: pickupPlaceId }),
    gone: events.PickupPlaceEditViewDestroyed,
  }),
  opens(events.TesterCreationRequested, {
    screen: testerEditor,
    gone: events.TesterEditViewDestroyed,
  }),
  opens(events.TesterEditionRequested, {
    screen: testerEditor,
    // Without this id the editor would take the request for a new examiner.
    config: ({ testerId }) => ({ recordId: testerId }),
    gone: events.TesterEditViewDestroyed,
  }),
];
