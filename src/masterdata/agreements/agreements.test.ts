/*
 * Works the agreement screens as a user would and compares what ends up in the database. Each test
 * gets a new school and new screens from `beforeEach`; the helpers open a screen by its event,
 * fill fields by their labels and read rows with SQL. Steps within a test build on one another, so
 * one can't be moved or dropped without checking the expectations after it. Messages have to be
 * acknowledged in the order in which they appear.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { aLesson, anAgreement, aStudent, at, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { OPEN_END } from '../../model/periods';
import { fromSeconds } from '../../platform/DateUtils';
import { closeTopOverlay, type NavigationView } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';
import { PriceRangeFields } from './PriceRangeFields';

const SIMPLE = 1;
const PACKAGE = 2;
/**
 * The title to wait for when a clause of a new agreement closes. A stored agreement has another
 * title, so `acceptClause` serves new ones only.
 */
const EDITOR = 'הקמת הסכם חדש';

let school: Database;
let navigation: NavigationView;

beforeEach(async () => {
  school = await emptySchool();
  navigation = await startScreens();
});

const day = (date: string) => fromSeconds(at(date));
/**
 * Looked up at each call, because adding, removing or refusing changes which row is last. The
 * clause's screen has to be the active one.
 */
const lastRange = () => navigation.activeView!.all(PriceRangeFields).at(-1)!;
const create = () => openScreen(navigation, new controllerEvents.AgreementCreationRequested());
const edit = (agreementId: number) =>
  openScreen(navigation, new controllerEvents.AgreementEditRequested({ agreementId }));
/**
 * The name may match in part, so the button is still found when a price and a date follow the
 * clause's name.
 */
const clause = (name: string) => page.getByRole('button', { name });
const openClause = async (name: string, title: string) => {
  (clause(name).element() as HTMLElement).click();
  await arrives(navigation, title);
};
/** Stores a clause as its screen proposes it. */
const acceptClause = async (name: string, title: string) => {
  await openClause(name, title);
  press('אישור');
  await arrives(navigation, EDITOR);
};
/**
 * Rows are description, order and default flag, by age, so a new agreement comes last here
 * whatever its `orderIndex`.
 */
const agreements = async () =>
  (await school.query('SELECT description, orderIndex, isDefault FROM agreements WHERE isDeleted = 0 ORDER BY rowid'))
    .rows;
/**
 * Rows are clause, start, finish, amount, price and price after. A term that a simple agreement
 * doesn't ask for is -1.
 */
const rangesOf = async (agreementId: number) =>
  (
    await school.query(
      `SELECT clauseType, start, finish, amount, price, priceAfter FROM agreementDateRanges
       WHERE agreementId = ? AND isDeleted = 0 ORDER BY clauseType, start`,
      [agreementId],
    )
  ).rows;

describe('a new agreement', () => {
  test('gets its prices, comes last, and becomes the default only when it is confirmed', async () => {
    const before = await agreements();
    await create();
    press('אישור');
    await acknowledge('חסרים שדות חובה');
    fill('תאור *', 'הסכם 2027');
    fill('ברירת מחדל', 1);

    await openClause('שיעורים', 'עדכון פרטי שיעור ');
    // As when the user looks up what another agreement costs.
    await school.deleteAgreementsWithoutPrices();
    // There is only one row yet, so the label alone finds its field. Later fills name the row.
    fill('מחיר', 110);
    press('הוסף');
    // The first press adds a row, as the price is enough for the first range. The second is
    // refused, because the new row still lacks something.
    press('הוסף');
    await acknowledge('יש למלאות את כל השדות');
    fill('מחיר', 130, lastRange());
    fill('מתאריך', day('2027-03-01'), lastRange());
    press('הוסף');
    // Earlier than the 1 March of the row above, so the date is cleared. That leaves the third row
    // untouched, and confirming drops it: two ranges are stored below, not three.
    fill('מתאריך', day('2027-02-01'), lastRange());
    await acknowledge('התאריך גדול מהתאריך הקודם');
    expect(lastRange().from.value).toBeNull();
    press('אישור');
    await arrives(navigation, EDITOR);
    expect(clause('שיעורים * מחיר 130 מתאריך 1/3/27').query()).not.toBeNull();
    // The agreement has a row already, but with order -1 and not as the default, although that was
    // ticked.
    expect(await agreements()).toEqual([...before, ['הסכם 2027', -1, 0]]);
    const id = await school.number('SELECT max(rowid) FROM agreements');
    const spring = at('2027-03-01');
    // The price of 110 ends at the very second at which that of 130 begins.
    expect(await rangesOf(id)).toEqual([
      [1, 0, spring, -1, 110, -1],
      [1, spring, OPEN_END, -1, 130, -1],
    ]);

    // Only the lessons have prices so far. A simple agreement has four clauses to fill, so three
    // are missing.
    press('אישור');
    await acknowledge('חסרים פרטי ההסכם');
    await acceptClause('טסטים', 'עדכון פרטי טסט ');
    await acceptClause('מבחן פנימי', 'עדכון פרטי מבחן פנימי ');
    await acceptClause('תאוריה', 'עדכון פרטי תאוריה ');
    fill('צורת התחשבנות', PACKAGE);
    press('אישור');
    // A package needs more than the price that was given.
    await acknowledge('חסרים פרטי ההסכם');
    // Back to the simple type, for which the stored prices suffice, so the next confirmation goes
    // through.
    fill('צורת התחשבנות', SIMPLE);
    press('אישור');
    await arrives(navigation, 'יומן');
    // The former default gives way to the new one, and the others keep their order. The new
    // agreement moves from -1 to the place after the last.
    const others = before.map(([description, orderIndex]) => [description, orderIndex, 0]);
    expect(await agreements()).toEqual([...others, ['הסכם 2027', before.length + 1, 1]]);
  });

  test('goes when it is left without all prices; a stored one never does', async () => {
    const before = await agreements();
    const editor = await create();
    fill('תאור *', 'טיוטה');
    await acceptClause('שיעורים', 'עדכון פרטי שיעור ');
    await editor.close();
    // The draft is removed after the screen has closed, hence the waiting.
    await vi.waitFor(async () => expect(await agreements()).toEqual(before));

    // This one has a price for lessons only, so it is as incomplete as the draft, but it was
    // stored before its screen opened.
    const { id } = await anAgreement({ description: 'חלקי', agreementType: SIMPLE }, [{ clauseType: 1, price: 90 }]);
    const stored = await edit(id);
    press('אישור');
    await acknowledge('חסרים פרטי ההסכם');
    await stored.close();
    expect(await agreements()).toHaveLength(before.length + 1);
  });
});

test('a price that changes in spring holds for the lessons after that, once the teacher agrees', async () => {
  const { files } = await aStudent();
  const fileId = files.first()!.id;
  // One lesson on either side of 1 March, so that a change from that day must touch the second
  // alone.
  for (const start of ['2026-02-01 09:00', '2026-04-01 09:00']) await aLesson({ fileId, start, price: 100 });
  const prices = () => school.values('SELECT price FROM studentEntries ORDER BY rowid');
  await edit(1);
  const change = async () => {
    await openClause('שיעורים', 'עדכון פרטי שיעור ');
    press('הוסף');
    fill('מחיר', 140, lastRange());
    fill('מתאריך', day('2026-03-01'), lastRange());
    press('אישור');
  };
  await change();
  // The question names the student concerned. Cancelling stores nothing and leaves the clause's
  // screen open with its rows, so the next press of the same button asks again without refilling.
  await acknowledge('נועה', 'ביטול');
  expect(await prices()).toEqual([100, 100]);
  press('אישור');
  await acknowledge('נועה');
  await arrives(navigation, 'עריכת הסכם');
  expect(await prices()).toEqual([100, 140]);

  await openClause('שיעורים', 'עדכון פרטי שיעור ');
  // Without the later range the first one is the last again and open to changes. Its new price
  // then holds for both lessons.
  press('מחק');
  fill('מחיר', 120);
  press('אישור');
  await acknowledge('נועה');
  await arrives(navigation, 'עריכת הסכם');
  expect(await prices()).toEqual([120, 120]);
  // The end has moved from 1 March back to `OPEN_END`, as no range follows any more.
  expect((await rangesOf(1))[0]).toEqual([1, 0, OPEN_END, -1, 120, -1]);

  // The length of a lesson counts too: each entry now costs 240, twice the price of 120.
  fill('משך שיעור בדקות *', 20);
  press('אישור');
  await acknowledge('נועה');
  await arrives(navigation, 'יומן');
  expect(await prices()).toEqual([240, 240]);
});

test('earlier ranges get what they lack, and keep their days', async () => {
  const [march, april] = [at('2026-03-01'), at('2026-04-01')];
  // No amounts are given, which a package needs, so each of the three ranges lacks one.
  const { id } = await anAgreement({ description: 'חבילה', agreementType: PACKAGE }, [
    { clauseType: 1, price: 90, finish: march },
    { clauseType: 1, price: 95, start: march, finish: april },
    { clauseType: 1, price: 99, start: april },
  ]);
  await edit(id);
  await openClause('שיעורים', 'עדכון פרטי שיעור ');
  const fields = ['כמות', 'מתאריך'].map((label) => page.getByLabelText(label, { exact: true }).elements());
  // Amounts are open in all three rows, because they are missing. Starts are open only in the
  // last, as moving an earlier one would shift the days of its neighbour.
  expect(fields.map((some) => some.map((field) => field.matches(':disabled')))).toEqual([
    [false, false, false],
    [true, true, false],
  ]);
});

test('a clause that is open already, beneath other screens, is edited there', async () => {
  await edit(1);
  await openClause('שיעורים', 'עדכון פרטי שיעור ');
  // Not confirmed here. The first range is stored with 120 in the end, which shows that the second
  // visit came back to this same screen with its unsaved price.
  fill('מחיר', 120);
  await edit(1);
  await openClause('שיעורים', 'עדכון פרטי שיעור ');
  press('הוסף');
  fill('מחיר', 140, lastRange());
  fill('מתאריך', day('2026-03-01'), lastRange());
  press('אישור');
  await arrives(navigation, 'עריכת הסכם');
  expect((await rangesOf(1)).slice(0, 2)).toEqual([
    [1, 0, at('2026-03-01'), -1, 120, -1],
    [1, at('2026-03-01'), OPEN_END, -1, 140, -1],
  ]);
});

test('the list keeps order and filter, and lets go only what nobody needs', async () => {
  // Without prices or students, so the list leaves it out. The next one has no prices either, but
  // a student, and is shown.
  await anAgreement({ description: 'ריק', orderIndex: 8 });
  const kept = await anAgreement({ description: 'ללא מחירים', orderIndex: 9, isActive: 0 });
  await aStudent({ agreementId: kept.id, person: { idNum: 0 } });
  const list = await openScreen(navigation, new controllerEvents.AgreementsListScreenRequested());
  await vi.waitFor(() => expect(rowsOf(list)).toHaveLength(5));
  expect(rowsOf(list).join()).not.toContain('ריק');

  const remove = async (name: string) => {
    await tapRow(list, name);
    press('מחק');
  };
  // Three cases: the default is refused, one with students is refused, and an unused one goes
  // after a yes.
  await remove('הסכם רגיל');
  await acknowledge('יש לקבוע תחילה הסכם ברירת מחדל אחר');
  await remove('ללא מחירים');
  await acknowledge('המשוייכים אליו תלמידים');
  await remove('חינם עד טסט 2');
  await acknowledge('האם את/ה בטוח', 'כן');
  await vi.waitFor(() => expect(rowsOf(list)).toHaveLength(4));

  // The last row is the agreement with order 9, to which the student was assigned above.
  press('תלמידים', [...list.querySelectorAll<HTMLElement>('[data-row]')].at(-1));
  await vi.waitFor(() => expect(seen('dialog')?.querySelector('li')?.textContent).toBe('נועה לוי'));
  closeTopOverlay();
  await vi.waitFor(() => expect(seen('dialog')).toBeUndefined());

  await tapRow(list, 'הסכם רגיל');
  press('הזז למטה');
  press('ערוך');
  const editor = await arrives(navigation, 'עריכת הסכם');
  await editor.close();
  // Still the first by age, but moved from first to second place.
  expect((await agreements())[0]).toEqual(['הסכם רגיל', 2, 1]);
  press('לא פעיל');
  // Only the agreement made with `isActive: 0` is left under this filter, and the choice of filter
  // is kept as a user setting.
  await vi.waitFor(() => expect(rowsOf(list)).toHaveLength(1));
  expect(settingsManager.getUserSetting('agreementListDisplayFilter')).toBe(1);
});
