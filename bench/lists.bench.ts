/*
 * Opens a list of 50 records and one of 5,000 by turns, and compares both the least times and the
 * numbers of rows built. A module-wide counter goes up whenever a row is built; it is reset before
 * each opening and read right after, which works because opening is synchronous.
 */
import { Button, Component, create, RowList } from '../src/platform/ui';
import type { Measure } from './measure';

const ROUNDS = 15;

interface Student {
  id: number;
  name: string;
}

let built = 0;

class StudentRow extends Component {
  static override readonly tag: string = 'bench-student-row';
  /**
   * Made along with the row and not in build(), so a student can be set whether or not the row has
   * been built.
   */
  readonly #name = document.createElement('b');

  set student({ name }: Student) {
    this.#name.textContent = name;
  }
  protected override build(): void {
    built++;
    this.append(
      this.#name,
      ...['Phone', 'Chat', 'Car'].map((icon) => create(Button, { icon, look: 'plain', ariaLabel: icon })),
    );
  }
}

/** Opens a list as a screen does, up to where the rows in view stand. */
function open(students: readonly Student[]): number {
  const begin = performance.now();
  const list = create(RowList<Student, StudentRow>, {
    style: 'block-size: 800px',
    records: students,
    makeRow: () => create(StudentRow),
    fillRow: (row, student) => {
      row.student = student;
    },
  });
  document.body.append(list);
  list.refresh();
  const time = performance.now() - begin;
  // Checked after the clock has been read, so that collecting the list's text isn't timed.
  if (!list.textContent?.includes(students[0]!.name)) throw new Error('The list shows no rows');
  list.destroy();
  return time;
}

/** A list of 5,000 students builds the rows in view and opens as fast as one of 50. */
export async function openLongList(): Promise<Measure[]> {
  const all = Array.from({ length: 5000 }, (_, index) => ({ id: index + 1, name: `תלמיד ${index + 1}` }));
  const few = all.slice(0, 50);
  const times = { few: Number.POSITIVE_INFINITY, all: Number.POSITIVE_INFINITY };
  const rows = { few: 0, all: 0 };
  for (let round = 0; round < ROUNDS; round++) {
    for (const [size, students] of Object.entries({ few, all }) as ['few' | 'all', Student[]][]) {
      built = 0;
      times[size] = Math.min(times[size], open(students));
      rows[size] = built;
    }
  }
  const note = `${times.few.toFixed(2)} ms, then ${times.all.toFixed(2)} ms`;
  // The time may grow by half, but the rows may not: 21 built against 20 would already exceed the
  // limit of 1.
  return [
    { name: 'opening a list, 5,000 rows / 50 rows', ratio: times.all / times.few, limit: 1.5, note },
    { name: 'rows built, 5,000 rows / 50 rows', ratio: rows.all / rows.few, limit: 1, note: `${rows.all} rows` },
  ];
}
