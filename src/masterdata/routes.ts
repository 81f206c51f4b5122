import { controllerEvents } from '../core/events/controllerEvents';
import { teachersManager } from '../managers/TeachersManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import { alert } from '../platform/ui/messageBox';
import { chooseOption } from '../platform/ui/pickers/chooseOption';
import { opens } from '../ui/router/route';

const events = controllerEvents;

const vehicleEditor = () => import('./vehicles/VehicleEditor').then((file) => file.VehicleEditor);
const pickupPlaceEditor = () => import('./places/PickupPlaceEditor').then((file) => file.PickupPlaceEditor);
const testerEditor = () => import('./testers/TesterEditor').then((file) => file.TesterEditor);

export const masterDataRoutes = [
  // Vehicles
  opens(events.VehiclesListRequested, {
    screen: () => import('./vehicles/VehiclesList').then((file) => file.VehiclesList),
  }),
  opens(events.VehicleCreationRequested, { screen: vehicleEditor, gone: events.VehicleEditedDestroyed }),
  opens(events.VehicleEditRequested, {
    screen: vehicleEditor,
    config: ({ vehicleId }) => ({ recordId: vehicleId }),
    gone: events.VehicleEditedDestroyed,
  }),
  opens(events.VehicleVacationsRequested, { config: ({ vehicleId }) => ({ vehicleId }) }),
  opens(events.MileageEditRequested, {
    before: async (request) => {
      if (vehiclesManager.getNumberOfActiveVehicles()) return request;
      await alert('שגיאה', 'אין רכבים פעילים במערכת');
      return undefined;
    },
  }),

  // Teachers and branches
  opens(events.TeachersListRequested),
  opens(events.TeachersVacationsRequested, { config: ({ teacherId }) => ({ teacherId }) }),
  opens(events.TeacherCreationRequested),
  opens(events.TeacherEditRequested, {
    before: async (request) => {
      if (request.teacher) return request;
      const teacher = await chooseOption(await teachersManager.loadTeachersForPicker(), { title: 'בחר מורה' });
      return teacher && { teacher };
    },
    config: ({ teacher }) => ({ recordId: teacher?.id }),
  }),
  opens(events.BranchesListRequested),
  opens(events.VehiclesTeacherEditRequested, { config: ({ teacherId }) => ({ teacherId }) }),
  opens(events.VehiclesBranchesEditRequested, { config: ({ branchId }) => ({ branchId }) }),
  opens(events.TeachersBranchesEditRequested, { config: ({ branchId }) => ({ branchId }) }),

  // Licences
  opens(events.LicenseListScreenRequested),
  opens(events.LicenseEditionRequested, {
    config: ({ licenseId }) => ({ recordId: licenseId }),
    gone: events.LicenseEditViewDestroyed,
  }),

  // Agreements
  opens(events.AgreementsListScreenRequested),
  opens(events.AgreementCreationRequested, { gone: events.AgreementEditDestroyed }),
  opens(events.AgreementEditRequested, {
    config: ({ agreementId }) => ({ recordId: agreementId }),
    gone: events.AgreementEditDestroyed,
  }),
  opens(events.AgreementDateRangeEditRequested, {
    config: ({ dateRangeOfAgreement, issue, agreementFields }) => ({ dateRangeOfAgreement, issue, agreementFields }),
    gone: events.AgreementDateRangeDestroyed,
  }),

  // Professionals
  opens(events.ProfessionalsListScreenRequested),
  opens(events.ProfessionalCreationRequested, {
    gone: events.ProfessionalEditDestroyed,
  }),
  opens(events.ProfessionalEditRequested, {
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
    config: ({ testerId }) => ({ recordId: testerId }),
    gone: events.TesterEditViewDestroyed,
  }),
];
