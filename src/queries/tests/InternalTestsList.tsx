/*
 * Lists the completed internal tests of a period, merging two sources: tests of other students and
 * those of the school's own. load queries both and brings the records into one row shape, present
 * keeps the rows, and #show filters and sorts them into the list. A change of the search text or
 * the sorting repeats that last step alone. A tap on a row opens the remarks and failure reasons,
 * and a hold asks for the calendar of that day.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import type { TimeSpan } from '../../core/TimeSpan';
import { licensesManager } from '../../managers/LicensesManager';
import { among, isAll } from '../../managers/reports/gathering';
import { testsManager } from '../../managers/TestsManager';
import { testsOtherStudentsManager } from '../../managers/TestsOtherStudentsManager';
import { Entry } from '../../model/Entry';
import type { Person } from '../../model/Person';
import type { TestFailureReason } from '../../model/TestFailureReason';
import { resultOf } from '../../model/testResults';
import { fromSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { type Child, ColumnList, create, Panel, SearchField } from '../../platform/ui';
import { QueryScreen } from '../QueryScreen';
import { SortBar } from '../SortBar';
import './tests.css';

interface Row {
  /** Whole seconds. */
  date: number;
  /**
   * Undefined when the test leads to no person; the name is then shown as an empty text.
   */
  student: Person | undefined;
  /**
   * The id of the licence, or 0 when there is no vehicle or no other student to take it from.
   */
  license: number;
  /**
   * A result code, not a boolean: resultOf turns it into text, and the sorting compares it as a
   * number.
   */
  passed: number;
  teacher: Person | undefined;
  testerComments: string;
  failureReasons: readonly TestFailureReason[];
}

interface Group {
  /**
   * Ids to narrow the query by. For own students they are matched with the teacher of the entry,
   * for others with the teacherOtherStudentId of the student.
   */
  teachers: readonly number[];
}

const nameOf = (person: Person | undefined) => person?.getFormattedName() ?? '';

/** The internal tests of a period, of the school's own students and of others'. */
export class InternalTestsList extends QueryScreen<readonly Row[]> {
  static override readonly tag: string = 'internal-tests-list';

  /**
   * Must be set before the screen loads, since load takes it apart without a check. The three
   * fields after it have defaults.
   */
  timeSpan!: TimeSpan;
  selectedLicenses: readonly number[] = [];
  students: Group = { teachers: [] };
  otherStudents: Group = { teachers: [] };

  /**
   * The full result of the last load. Filtering starts from here and not from the list, so that
   * rows come back when the search text is shortened or cleared.
   */
  #rows: readonly Row[] = [];
  readonly #search = create(SearchField, { onChange: () => this.#show() });
  readonly #sorting = create(SortBar<Row>, {
    keys: [
      { text: 'תאריך', of: ({ date }) => date },
      { text: 'מורה', of: ({ teacher }) => nameOf(teacher) },
      { text: 'תוצאה', of: ({ passed }) => passed },
    ],
    settings: { order: 'internalTestsSortOrder', key: 'internalTestsSortType' },
    onChange: () => this.#show(),
  });
  readonly #list = create(ColumnList<Row>, {
    emptyText: 'לא נמצאו מבחנים',
    columns: [
      { title: 'תאריך', width: '18%', renderer: ({ date }) => formatDate(fromSeconds(date), 'd/m/Y') },
      { title: 'שעה', width: '11%', renderer: ({ date }) => formatDate(fromSeconds(date), 'H:i') },
      { title: 'תלמיד', width: '15%', renderer: ({ student }) => nameOf(student), main: true },
      { title: 'ת.ז', width: '18%', renderer: ({ student }) => student?.idNum || '' },
      { title: 'רשיון', width: '10%', renderer: ({ license }) => licensesManager.getLicenseNameStringById(license) },
      { title: 'תוצאה', width: '13%', renderer: ({ passed }) => resultOf(passed).text, main: 'end' },
      { title: 'מורה', width: '15%', renderer: ({ teacher }) => nameOf(teacher) },
    ],
    onItemtap: (row: Row) =>
      create(Panel, { title: 'הערות', class: 'test-remarks', children: describeTest(row) }).show(),
    // A row whose date is 0 has no day to go to, so holding it does nothing.
    onItemhold: ({ date }: Row) => {
      if (date) this.fire(new controllerEvents.DailyCalendarRequested({ dateAndTime: date }));
    },
  });

  protected override build(): void {
    this.title = 'מבחנים פנימיים';
  }

  protected override prepare(): void {
    this.append(this.#sorting, <div class="query-bar">{this.#search}</div>, this.#list);
  }

  protected override async load() {
    const { start, finish } = this.timeSpan;
    // Both queries share this condition: the entry starts within the span and its status is
    // complete. Sharing it keeps the two halves of the list comparable.
    const entry = {
      fields: {
        conditions: { start: { between: [start, finish] }, status: { equals: Entry.STATUS_COMPLETE } },
        order: { start: 'asc' },
      },
    } as const;
    // One condition, applied in two places: to the other student in the first query, and to the
    // vehicle in the second.
    const licenseId = among(this.selectedLicenses);
    // The professional is optional, so a test without one still appears, with an empty teacher.
    const others = await testsOtherStudentsManager.loadEntries({
      associations: {
        entry,
        otherStudent: {
          associations: { person: {} },
          fields: { conditions: { teacherOtherStudentId: among(this.otherStudents.teachers), licenseId } },
        },
        professional: { optional: true, associations: { person: {} } },
        testFailureReason: {},
      },
    });
    // Here isInternal must be 1, a condition that the first query doesn't have. The vehicle is
    // optional as long as isAll holds for the licences, so entries without a vehicle can stay in.
    // Once the licences are narrowed, an entry needs a vehicle that meets the licence condition.
    const own = await testsManager.loadEntries({
      associations: {
        studentEntry: {
          associations: {
            entry,
            studentFile: { associations: { student: { associations: { person: {} } } } },
            teacher: { optional: true, associations: { person: {} } },
            vehicle: { optional: isAll(this.selectedLicenses), fields: { conditions: { licenseId } } },
          },
          fields: { conditions: { teacherId: among(this.students.teachers) } },
        },
        testFailureReason: {},
      },
      fields: { conditions: { isInternal: { equals: 1 } } },
    });
    // Each query is ordered by start, but the joined array is not: the others come first, then the
    // own. The order on screen comes from the sort in #show.
    return [
      ...others.records.map((test) => ({
        date: test.getEntry().start,
        student: test.otherStudent?.person,
        license: test.otherStudent?.licenseId ?? 0,
        passed: test.passed,
        teacher: test.professional?.person,
        testerComments: test.testerComments,
        failureReasons: test.failureReasons.records,
      })),
      ...own.records.map((test) => {
        // An own student's licence is taken from the vehicle of the entry, whereas for the others
        // it stands with the student.
        const { studentFile, teacher, vehicle } = test.getStudentEntry();
        return {
          date: test.getEntry().start,
          student: studentFile?.student?.person,
          license: vehicle?.licenseId ?? 0,
          passed: test.passed,
          teacher: teacher?.person,
          testerComments: test.testerComments,
          failureReasons: test.failureReasons.records,
        };
      }),
    ];
  }

  protected override present(rows: readonly Row[]): void {
    this.#rows = rows;
    this.#show();
  }

  #show(): void {
    const sought = this.#search.value;
    // A row stays if the text occurs anywhere in the name, the cell phone or the id number, so 123
    // finds 501234. An id number of 0 counts as none, and an empty search keeps the rows that have
    // no student as well. The sort works on the filtered copy and leaves the kept rows alone.
    this.#list.records = this.#rows
      .filter(({ student }) =>
        [nameOf(student), student?.cellPhone, student?.idNum ? String(student.idNum) : ''].some(
          (text) => text?.includes(sought) || !sought,
        ),
      )
      .toSorted(this.#sorting.compare);
  }
}

/** What the examiner wrote, and the reasons of a failure by their category. */
function describeTest({ testerComments, failureReasons }: Row): Child {
  const severities = testsManager.getFailureReasonSeveritiesForPicker();
  // Maps the name of a category to the text of its reasons, and keeps the categories in the order
  // in which they first turn up.
  const groups = new Map<string, string>();
  // The loop goes through the full list of reasons and picks those given in this test, so the
  // order follows that list and not the one in the record.
  for (const reason of testsManager.getFailureReasons()) {
    const given = failureReasons.find(({ failureReasonId }) => failureReasonId === reason.id);
    if (!given) continue;
    const category = reason.failureReasonCategory?.name ?? '';
    const severity = severities.find(({ value }) => value === given.severity)?.text ?? '';
    // Adds to what the category has so far, with a comma after each reason: two reasons read as
    // first(severity),second(severity),
    groups.set(category, `${groups.get(category) ?? ''}${reason.name}(${severity}),`);
  }
  // The notice appears when both are missing. With one of them present, the other simply adds
  // nothing.
  if (!testerComments && !groups.size) return <p>אין הערה</p>;
  return [
    testerComments && (
      <p>
        <u>הערות הבוחן:</u> {testerComments}
      </p>
    ),
    ...[...groups].map(([category, reasons]) => (
      <p>
        <u>{`${category}:`}</u> {reasons}
      </p>
    )),
  ];
}
