/*
 * Measures how the student search slows down when the list grows from 200 students to 2,000.
 * Students are made in memory and handed to the shared list of active students, which the
 * StudentList on the page shows. Each round types the same name into its search field for both
 * sizes; the least time per key for each size counts, and ten times the students may take three
 * times as long.
 */
import { database } from '../src/database/Database';
import { settingsManager } from '../src/managers/SettingsManager';
import { studentsManager } from '../src/managers/StudentsManager';
import { Person } from '../src/model/Person';
import { Student } from '../src/model/Student';
import { StudentFile } from '../src/model/StudentFile';
import { Connection } from '../src/platform/sqlite/Connection';
import { create, TextField } from '../src/platform/ui';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';
import { StudentList } from '../src/students/list/StudentList';
import type { Measure } from './measure';

const ROUNDS = 15;
/**
 * Names are dealt out by the remainder of the id, by 7 here and by 9 below. The name typed, נועה
 * כהן, thus falls to multiples of 63: three among the first 200 students and 31 among 2,000, so
 * both sizes have somebody to find.
 */
const FIRST = ['נועה', 'אדם', 'תמר', 'איתי', 'שירה', 'יונתן', 'מאיה'];
const LAST = ['כהן', 'לוי', 'מזרחי', 'פרץ', 'ביטון', 'אברהם', 'פרידמן', 'גולן', 'שפירא'];
const TYPED = ['נו', 'נוע', 'נועה', 'נועה ', 'נועה כ', 'נועה כה'];

function makeStudent(id: number): Student {
  const student = new Student({ id });
  const [firstName, lastName] = [FIRST[id % FIRST.length]!, `${LAST[id % LAST.length]!} ${id}`];
  // The id makes each name and number unique: student 7 is נועה גולן 7 with the phone 0520000007.
  student.person = new Person({ id, firstName, lastName, idNum: 200_000_000 + id, cellPhone: `05${20_000_000 + id}` });
  student.files.add(new StudentFile({ id, studentId: id }));
  return student;
}

/** Types a name, key by key, and answers how long a key took on average until its rows stood. */
function type(list: StudentList): number {
  const field = list.get(TextField);
  const input = field.querySelector('input')!;
  const begin = performance.now();
  for (const text of TYPED) {
    input.value = text;
    // Setting the value from a script fires no event, so the input event is sent by hand.
    input.dispatchEvent(new InputEvent('input'));
    // Checked right after the event, without waiting: the rows have to stand by the time the
    // handlers return, or the time would leave out their rendering.
    if (!list.querySelector('.student-name')?.textContent?.startsWith('נועה')) throw new Error('Nobody was found');
  }
  const time = (performance.now() - begin) / TYPED.length;
  // Emptied after the clock is read, so the next typing starts from a blank field and clearing it
  // costs nothing here.
  field.value = '';
  return time;
}

/** The list of students keeps up with the user, however many there are. */
export async function filterStudents(): Promise<Measure[]> {
  const { connection } = await Connection.open('students', { storage: 'memory' });
  await upgradeDatabase(connection);
  database.connect(connection);
  await settingsManager.init();
  // The first 200 of these also form the small list, so both sizes share the same student objects.
  const all = Array.from({ length: 2000 }, (_, index) => makeStudent(index + 1));
  const list = create(StudentList, { style: 'block-size: 800px' });
  document.body.append(list);
  const least = { few: Number.POSITIVE_INFINITY, all: Number.POSITIVE_INFINITY };
  for (let round = 0; round < ROUNDS; round++) {
    for (const [size, students] of Object.entries({ few: all.slice(0, 200), all }) as ['few' | 'all', Student[]][]) {
      studentsManager.getActiveStudents().setRecords(students);
      // Sorts them, as the first key does.
      type(list);
      least[size] = Math.min(least[size], type(list));
    }
  }
  list.destroy();
  const note = `${least.few.toFixed(2)} ms, then ${least.all.toFixed(2)} ms`;
  return [{ name: 'a key in the student search, 2,000 / 200 students', ratio: least.all / least.few, limit: 3, note }];
}
