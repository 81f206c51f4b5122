/*
 * Fills the tables that must stand before the first student enrols, and holds the prices that
 * lessons and tests are charged by. Row ids are positions in their table, counted from 1, so the
 * order of the calls decides which id a row gets. The agreements, testers and sponsor added here
 * are later referred to by such fixed numbers, and a second run on the same tables would append
 * everything again.
 */
import { defaultSupplier, maker, taxOffices } from '../src/schema/steps/suppliers.ts';
import { OPEN_END, type Row, type SchoolTables } from './SchoolTables.ts';

export const PRICES = { lesson: 160, test: 400, internalTest: 250 };
/** It holds so many lessons and one test of each kind; what comes after them has its usual price. */
export const PACKAGE = { lessons: 28, price: 4900 };
/**
 * Each number is the agreement's type, its place in the order and also its row id, which enrol
 * stores with the student. That holds only while addAgreements adds them in this order, as the
 * first two agreements.
 */
export const [BY_LESSON, IN_PACKAGE] = [1, 2] as const;

/** With a provisional identity number, and a telephone number that nobody has. */
export function addPerson(school: SchoolTables, details: Row): number {
  const person: Row = { lastName: '' };
  const id = school.add('people', person);
  // The row is added first because both numbers need its id: person 7 gets 212000007 and
  // 0500000207. As details come last, they win over these numbers and the empty last name.
  Object.assign(person, { idNum: 212_000_000 + id, cellPhone: `0${500_000_200 + id}` }, details);
  return id;
}

function addAgreements(school: SchoolTables): void {
  const add = (agreementType: number, description: string, agreementPrice: number, clauses: Row[]) => {
    const isDefault = Number(agreementType === BY_LESSON);
    const agreement = { description, agreementPrice, agreementType, orderIndex: agreementType, isDefault };
    const agreementId = school.add('agreements', { ...agreement, lessonDuration: 40, isActive: 1, isDeleted: 0 });
    const unset = { amount: -1, priceAfter: -1, afterTest: -1, afterTestLessonPrice: -1, freeLessonsAfter: -1 };
    for (const [index, clause] of clauses.entries()) {
      // A clause's type is its position in the list, so lesson, test and internal test must keep
      // their places.
      const always = { clauseType: index + 1, start: 0, finish: OPEN_END, isDeleted: 0 };
      school.add('agreementDateRanges', { agreementId, ...always, ...unset, ...clause });
    }
  };
  const { lesson, test, internalTest } = PRICES;
  add(BY_LESSON, 'לפי שיעור', 0, [{ price: lesson }, { price: test }, { price: internalTest }, { price: 0 }]);
  // School.teach counts the same way: after 27 lessons, a double one uses up the last of the 28
  // and charges 160 for the other.
  add(IN_PACKAGE, `חבילה: ${PACKAGE.lessons} שיעורים, מ.פ. וטסט`, PACKAGE.price, [
    { price: 0, amount: PACKAGE.lessons, priceAfter: lesson },
    { price: 0, amount: 1, priceAfter: test },
    { price: 0, amount: 1, priceAfter: internalTest },
    { price: 0, amount: 0, priceAfter: 0 },
  ]);
}

/**
 * Teachers, cars and whom they deal with. Each table takes the place of the built-in rows of its kind, so the people behind
 * the built-in suppliers are here too. The cars' papers expire on the given day.
 */
export function addBasics(school: SchoolTables, teachers: Row[], vehicles: Row[], expiry: number): void {
  const nobody = { idNum: 0, cellPhone: '' };
  for (const firstName of [defaultSupplier, ...taxOffices]) addPerson(school, { ...nobody, firstName });
  addPerson(school, maker);
  addAgreements(school);

  for (const teacher of teachers) {
    school.add('teachers', { personId: addPerson(school, teacher), isDeleted: 0, isActive: 1 });
  }
  for (const vehicle of vehicles) {
    const vehicleId = school.add('vehicles', {
      ...vehicle,
      mandatoryInsuranceExpiry: expiry,
      comprehensiveInsuranceExpiry: expiry,
      licenseExpiry: expiry,
      warningMandatoryExpired: 30,
      warningComprehensiveExpired: 30,
      warningLicenseExpired: 30,
      active: 1,
      isDeleted: 0,
      mustEnterMileage: 1,
      internalTestDuration: 30,
    });
    // Cars beyond the number of teachers go to the last one: with three teachers, cars 3 and 4
    // both belong to teacher 3.
    const teacherId = Math.min(vehicleId, teachers.length);
    school.add('vehiclesTeachers', { vehicleId, teacherId, isDeleted: 0 });
  }
  // School.test draws a tester id from 1 to 3, so there must be three rows.
  for (const lastName of ['אבנרי', 'ח׳ורי', 'שגב']) {
    school.add('testers', { personId: addPerson(school, { firstName: 'בוחן', lastName }), isDeleted: 0 });
  }
  const manager = { personId: addPerson(school, { firstName: 'משה', lastName: 'אלון' }), teacherId: 0, type: 0 };
  const settling = { existingBalance: 0, defaultSettlingMethod: 1 };
  school.add('professionals', { ...manager, ...settling, isDeleted: 0, isActive: 1 });
  const sponsor = { personId: addPerson(school, { firstName: 'קרן הקליטה' }), existingBalance: 0 };
  school.add('sponsors', { ...sponsor, isDeleted: 0 });
  const client = { personId: addPerson(school, { firstName: 'תיכון הכרמל' }), exemptFromVat: 0 };
  school.add('clients', { ...client, isActive: 1, isDeleted: 0 });
}
