import type { LoadConfig } from '../../data/loadConfig';
import type { Person } from '../../model/Person';
import type { Student } from '../../model/Student';
import { isAll } from '../../ui/selections';

export interface StudentFilter {
  /** What is searched for; '' for all. */
  text: string;
  /** Only students with a file of one of these; 0 or undefined for all, with those who are gone by now. */
  teacherIds?: readonly number[] | undefined;
  vehicleIds?: readonly number[] | undefined;
}

/** Either a number that the whole text is part of, or names that hold each of its words. */
function findsPerson(text: string): (person: Person) => boolean {
  const words = text.split(' ');
  return ({ idNum, cellPhone, homePhone, workPhone, firstName, lastName, nickName }) =>
    words.every((word) => firstName.includes(word) || lastName.includes(word) || nickName.includes(word)) ||
    [String(idNum), cellPhone, homePhone, workPhone].some((number) => number.includes(text));
}

export function matches({ text, teacherIds, vehicleIds }: StudentFilter): (student: Student) => boolean {
  const isFound = findsPerson(text);
  return (student) =>
    (!teacherIds || isAll(teacherIds) || student.doesStudentHaveFilesWithDefaultTeacherId(teacherIds)) &&
    (!vehicleIds || isAll(vehicleIds) || student.doesStudentHaveFilesWithDefaultVehicleId(vehicleIds)) &&
    (!text || (student.person !== undefined && isFound(student.person)));
}

/** Loads at least the students that `matches` finds by the text. */
export function havingText(text: string): LoadConfig<typeof Student> {
  const like = { like: text };
  const words = text.split(' ').map((word) => {
    const part = { like: word };
    return { or: [{ firstName: part }, { lastName: part }, { nickName: part }] };
  });
  const conditions = {
    or: [{ idNum: like }, { cellPhone: like }, { homePhone: like }, { workPhone: like }, { and: words }],
  };
  return {
    associations: {
      person: { fields: { conditions } },
      studentFile: {
        associations: { teacher: { optional: true, associations: { person: {} } }, vehicle: { optional: true } },
      },
    },
  };
}

export type NameOrder = 'first' | 'last';

const compareTexts = (a: string, b: string) => Number(a > b) - Number(a < b);

export function sortByName(students: readonly Student[], order: NameOrder): Student[] {
  const [major, minor] = order === 'last' ? (['lastName', 'firstName'] as const) : (['firstName', 'lastName'] as const);
  return students.toSorted(({ person: a }, { person: b }) =>
    a && b ? compareTexts(a[major], b[major]) || compareTexts(a[minor], b[minor]) : 0,
  );
}
