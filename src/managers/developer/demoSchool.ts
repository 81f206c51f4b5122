/*
 * Fills an empty system with linked sample records, saved through the managers. The order follows
 * the ids: the branch comes first, then the vehicles and the teacher that are tied to it, then the
 * agreement, and last the students, whose files point to a teacher, a vehicle and an agreement
 * already stored. Names and birthdays are drawn at random, while the amounts and the share of
 * active students are fixed.
 */
import { Agreement } from '../../model/Agreement';
import { AgreementDateRange } from '../../model/AgreementDateRange';
import { Branch } from '../../model/Branch';
import { Person } from '../../model/Person';
import { Student } from '../../model/Student';
import { StudentFile } from '../../model/StudentFile';
import { StudentFileAgreement } from '../../model/StudentFileAgreement';
import { Teacher } from '../../model/Teacher';
import { TeacherBranch } from '../../model/TeacherBranch';
import { Vehicle } from '../../model/Vehicle';
import { VehicleBranch } from '../../model/VehicleBranch';
import { today, toSeconds } from '../../platform/DateUtils';
import { RecordStore } from '../../platform/RecordStore';
import { agreementsManager } from '../AgreementsManager';
import { branchesManager } from '../BranchesManager';
import { placesManager } from '../PlacesManager';
import { settingsManager } from '../SettingsManager';
import { studentsManager } from '../StudentsManager';
import { teachersManager } from '../TeachersManager';
import { vehiclesManager } from '../VehiclesManager';
import { firstNames, lastNames, nickNames, pick, randomBelow } from './samples';

const STUDENTS = 40;
const ACTIVE_STUDENTS = 20;
const { TYPE_LESSON, TYPE_INTERNAL_TEST, TYPE_TEST, TYPE_THEORY } = AgreementDateRange;

/** This moment in another year, in whole seconds. */
function yearsFromNow(years: number): number {
  const date = new Date();
  // On 29 February a target year without that day gives 1 March.
  date.setFullYear(date.getFullYear() + years);
  return toSeconds(date);
}

/** Of a student who is seventeen; the birthdays of all fall throughout the year. */
function someBirthDate(): number {
  const date = today();
  // A day below 1 rolls back into earlier months: 10 March less 20 days is day -10, which in a
  // common year is 18 February. As 0 to 364 days are taken off, a student has turned seventeen but
  // not yet eighteen.
  date.setFullYear(date.getFullYear() - 17, date.getMonth(), date.getDate() - randomBelow(365));
  return toSeconds(date);
}

/** Whether no teacher, vehicle or student was ever entered. */
async function isNewSystem(): Promise<boolean> {
  const teachers = await teachersManager.loadTeachersByConfig();
  const vehicles = await vehiclesManager.loadVehiclesByConfig();
  const students = await studentsManager.loadStudentsByConfig();
  // One record in one of the three stores is enough to make this false.
  return [teachers, vehicles, students].every((store) => !store.getCount());
}

function createTeacher(firstName: string, lastName: string, idNum: number, gender = 0): Promise<Teacher> {
  const teacher = new Teacher({ isDeleted: 0, isActive: 1 });
  teacher.person = new Person({ firstName, lastName, idNum, gender });
  return teachersManager.saveTeacher(teacher);
}

export function createRandomTeacher(): Promise<Teacher> {
  // Gives a number from 2,124,000 to 2,124,999, which can't meet those of the demo students, as
  // these begin at 21,200,000.
  return createTeacher(pick(firstNames), pick(lastNames), 2_124_000 + randomBelow(1000));
}

async function createVehicle(licensePlate: number, licenseId: number, description: string, branchId: number) {
  const nextYear = yearsFromNow(1);
  const vehicle = await vehiclesManager.saveVehicle(
    new Vehicle({
      licensePlate,
      licenseId,
      description,
      mandatoryInsuranceExpiry: nextYear,
      comprehensiveInsuranceExpiry: nextYear,
      licenseExpiry: nextYear,
      warningMandatoryExpired: 30,
      warningComprehensiveExpired: 30,
      warningLicenseExpired: 30,
    }),
  );
  // The link needs the vehicle's id, so the vehicle has to be saved before it.
  await vehiclesManager.saveVehicleBranch(new VehicleBranch({ vehicleId: vehicle.id, branchId }));
  return vehicle;
}

function createAgreement(): Promise<Agreement> {
  const agreement = new Agreement({
    description: 'הסכם דיבאג',
    lessonDuration: 40,
    agreementType: Agreement.AGREEMENT_TYPE_SIMPLE,
    orderIndex: 5,
  });
  // Each of the four kinds of clause gets a range of its own with the same price. They hang on the
  // agreement before it has an id and are stored along with it by the one save below.
  for (const clauseType of [TYPE_LESSON, TYPE_INTERNAL_TEST, TYPE_TEST, TYPE_THEORY]) {
    agreement.dateRanges.add(new AgreementDateRange({ clauseType, price: 100 }));
  }
  return agreementsManager.saveAgreement(agreement);
}

interface Course {
  defaultTeacherId: number;
  defaultVehicleId: number;
  agreementId: number;
  pickupPlaceId: number;
}

/**
 * Takes the agreement and the pickup place out of the course; what remains, the default teacher
 * and vehicle, is spread into the student's file. A field added to the course therefore ends up in
 * the file unless it is taken out here too.
 */
function newStudent(idNum: number, active: number, { agreementId, pickupPlaceId, ...defaults }: Course): Student {
  const student = new Student({
    birthDate: someBirthDate(),
    creationDate: yearsFromNow(0),
    pickupPlaceId,
  });
  student.person = new Person({
    firstName: pick(firstNames),
    lastName: pick(lastNames),
    nickName: pick(nickNames),
    idNum,
  });
  // File, agreement link and person are only attached here; nothing is stored until the caller
  // saves the student.
  const file = new StudentFile({ ...defaults, active });
  file.studentFileAgreements.add(new StudentFileAgreement({ agreementId }));
  student.files.add(file);
  return student;
}

/**
 * Fills an empty system through the services as a teacher would: a branch, two vehicles, a teacher, an agreement and
 * forty students, of whom half have finished.
 */
export async function createDebugSingleTeacherSystem(): Promise<void> {
  // Must come before the first save, since everything after it writes records without looking for
  // existing ones.
  if (!(await isNewSystem())) {
    console.error('createDebugSingleTeacherSystem flag requires a new system. Please delete all data.');
    return;
  }
  const branch = await branchesManager.saveBranch(new Branch({ name: 'סניף ברירת מחדל' }));
  const vehicle = await createVehicle(1122233, 1, 'מזדה ידני', branch.id);
  const automatic = await createVehicle(4455566, 2, 'מזדה אוטומטי', branch.id);
  // The setting holds text, so the list of both ids is stored as JSON.
  await settingsManager.setUserSetting('calendarSelectedVehicles', JSON.stringify([vehicle.id, automatic.id]));
  await settingsManager.setUserSetting('terminalName', 'demo');
  const teacher = await createRandomTeacher();
  await teachersManager.saveTeacherBranch(new TeacherBranch({ teacherId: teacher.id, branchId: branch.id }));
  const agreement = await createAgreement();
  // Shared by all students. If there is no place of that name, the pickup place is 0.
  const course = {
    defaultTeacherId: teacher.id,
    defaultVehicleId: vehicle.id,
    agreementId: agreement.id,
    pickupPlaceId: placesManager.getPlaceByName('בית')?.id ?? 0,
  };
  // No two students may have the same number.
  const firstNumber = 21_200_000 + randomBelow(100_000 - STUDENTS);
  const students = Array.from({ length: STUDENTS }, (_, index) =>
    newStudent(firstNumber + index, Number(index < ACTIVE_STUDENTS), course),
  );
  await studentsManager.saveStudents(new RecordStore(students));
}
