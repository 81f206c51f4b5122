/**
 * For some versions the database kept a ready-made JSON text of every lesson, in `cache_Lessons` under the lesson's
 * own row id. SQLite builds these texts itself, so that no lesson passes through the page.
 */

function object(table: string, columns: string, id: string, ...nested: string[]): string {
  const own = columns.split(/\s+/).map((column) => `'${column}', ${table}.${column}`);
  return `json_object('id', ${id}, ${[...own, ...nested].join(', ')})`;
}

const entry = object('entries', 'comment finish isDeleted start status', 'studentEntries.entryId');

const vehicle = object(
  'vehicles',
  `active comprehensiveInsuranceExpiry description isDeleted licenseExpiry licenseId licensePlate
   mandatoryInsuranceExpiry warningComprehensiveExpired warningLicenseExpired warningMandatoryExpired`,
  'studentEntries.vehicleId',
);

const person = object(
  'people',
  `address cellPhone city comments email faxPhone firstName gender homePhone idNum lastName nickName profession
   workPhone zipCode`,
  'students.personId',
);

const student = (pickupColumn: string) =>
  object(
    'students',
    `birthDate creationDate existingBalance glasses honestyDate medicalDate personId ${pickupColumn} readonly_balance
     readonly_json readonly_lastLessonDate readonly_lastTestDate readonly_numOfInternalTests readonly_numOfLessons
     readonly_numOfTests`,
    'studentFiles.studentId',
    `'Person', ${person}`,
  );

const studentFile = (pickupColumn: string) =>
  object(
    'studentFiles',
    `active courseDate courseNumber defaultTeacherId defaultVehicleId dmvDate dmvInputDate eyeDate formManualNumber
     internalTestBalance lessonBalance locationOfForm physicalDate sponsorId studentId testBalance theoryDate`,
    'studentEntries.studentFileId',
    `'Student', ${student(pickupColumn)}`,
  );

const lesson = (...parts: string[]) =>
  object(
    'lessons',
    'free readonly_json studentEntryId',
    'lessons._ROWID_',
    `'StudentEntry', ${object(
      'studentEntries',
      'entryId pickupPlaceId price studentFileId teacherId vehicleId',
      'lessons.studentEntryId',
      `'Entry', ${entry}`,
      ...parts,
    )}`,
  );

const place = object('places', 'name address', 'studentEntries.pickupPlaceId');

/** The lesson as the calendar showed it; the student's own pickup place was a text first and a reference later. */
export function calendarSnapshot(pickupColumn: 'pickupPlace' | 'pickupPlaceId' = 'pickupPlace'): string {
  const parts = [`'Vehicle', ${vehicle}`, `'StudentFile', ${studentFile(pickupColumn)}`];
  return `CASE WHEN studentEntries.pickupPlaceId > 0
    THEN ${lesson(...parts, `'Place', ${place}`)} ELSE ${lesson(...parts)} END`;
}
export const studentCardSnapshot = lesson();
export const studentCardReportSnapshot = lesson(`'Vehicle', ${vehicle}`);

/** The lessons that have all the rows of a student-card snapshot. */
export const lessonsOnCard = `lessons
  JOIN studentEntries ON studentEntries._ROWID_ = lessons.studentEntryId
  JOIN entries ON entries._ROWID_ = studentEntries.entryId
  JOIN vehicles ON vehicles._ROWID_ = studentEntries.vehicleId`;

/** The lessons that have all the rows of a calendar snapshot. */
export const lessonsInCalendar = `${lessonsOnCard}
  JOIN studentFiles ON studentFiles._ROWID_ = studentEntries.studentFileId
  JOIN students ON students._ROWID_ = studentFiles.studentId
  JOIN people ON people._ROWID_ = students.personId
  LEFT JOIN places ON places._ROWID_ = studentEntries.pickupPlaceId`;
