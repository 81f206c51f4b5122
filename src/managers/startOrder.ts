import { agreementsManager } from './AgreementsManager';
import { backupRestoreManager } from './BackupRestoreManager';
import { banksManager } from './BanksManager';
import { bluetoothPrinterManager } from './BluetoothPrinterManager';
import { branchesManager } from './BranchesManager';
import { calendarColorRulesManager } from './CalendarColorRulesManager';
import { chargesManager } from './ChargesManager';
import { clientsManager } from './ClientsManager';
import { entriesManager } from './EntriesManager';
import { expensesManager } from './ExpensesManager';
import { expiredDatesManager } from './ExpiredDatesManager';
import { holidaysManager } from './HolidaysManager';
import { incomesManager } from './IncomesManager';
import { instantTextsManager } from './InstantTextsManager';
import { lessonsManager } from './LessonsManager';
import './LecturesManager';
import { licensesManager } from './LicensesManager';
import type { Manager } from './Manager';
import './MeetingsManager';
import { messagesManager } from './MessagesManager';
import { networkManager } from './NetworkManager';
import { otherStudentsManager } from './OtherStudentsManager';
import { placesManager } from './PlacesManager';
import { professionalManager } from './ProfessionalManager';
import { queriesManager } from './QueriesManager';
import { reportsManager } from './ReportsManager';
import { settingsManager } from './SettingsManager';
import { sponsorsManager } from './SponsorsManager';
import { studentListColorRulesManager } from './StudentListColorRulesManager';
import { studentsManager } from './StudentsManager';
import { studentTasksManager } from './StudentTasksManager';
import { suppliersManager } from './SuppliersManager';
import { teachersManager } from './TeachersManager';
import { testersManager } from './TestersManager';
import { testOtherStudentsIncomesManager } from './TestOtherStudentsIncomesManager';
import { testsManager } from './TestsManager';
import './TestsOtherStudentsManager';
import { theorysManager } from './TheorysManager';
import { userInterfaceManager } from './UserInterfaceManager';
import { vacationsManager } from './VacationsManager';
import { vehiclesManager } from './VehiclesManager';
import { whatsappManager } from './WhatsappManager';

/** The services that the start-up makes ready, one after the other. */
export const startOrder: readonly Pick<Manager, 'init'>[] = [
  studentsManager,
  otherStudentsManager,
  vehiclesManager,
  placesManager,
  settingsManager,
  testsManager,
  testersManager,
  lessonsManager,
  sponsorsManager,
  teachersManager,
  studentTasksManager,
  licensesManager,
  reportsManager,
  banksManager,
  clientsManager,
  expensesManager,
  incomesManager,
  suppliersManager,
  vacationsManager,
  instantTextsManager,
  calendarColorRulesManager,
  branchesManager,
  agreementsManager,
  studentListColorRulesManager,
  professionalManager,
  chargesManager,
  theorysManager,
  entriesManager,
  backupRestoreManager,
  bluetoothPrinterManager,
  expiredDatesManager,
  userInterfaceManager,
  whatsappManager,
  networkManager,
  queriesManager,
  holidaysManager,
  messagesManager,
  testOtherStudentsIncomesManager,
];
