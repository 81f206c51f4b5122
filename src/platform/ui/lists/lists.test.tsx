/*
 * Mounts List, RowList and ColumnList in a real browser page and checks what a user would meet
 * there: rows, groups, taps, sorting, folding and scroll positions. Lists go through show, which
 * gives them a height and keeps them in the shared variable shown, so that the hook can take them
 * down after the test. Long lists settle over a frame, so frame is awaited between a scroll or
 * reload and the measuring. Records come from people, where the index alone decides the contents,
 * so expected rows can be written out by number.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { RecordStore } from '../../RecordStore';
import { type Component, create } from '../Component';
import { Panel } from '../Panel';
import { press } from '../testing';
import { ColumnList } from './ColumnList';
import { List } from './List';
import { RowList } from './RowList';

/**
 * Holds a single component: if a test mounted two, the hook would destroy the later one and leave
 * the other in the page.
 */
let shown: Component;
afterEach(() => shown.destroy());

/**
 * JSX is typed as a plain Node here, hence the casts. Without the 400px a list could grow as high
 * as its rows, and nothing would scroll.
 */
function show<T extends Component>(list: Node): T {
  shown = list as T;
  shown.style.blockSize = '400px';
  document.body.append(shown);
  return shown as T;
}

/**
 * Sums run 0, 7, 4, 1, 8, 5, 2, 9, 6, 3 and then repeat, so ten records sort by sum without ties.
 * Every call makes new objects with equal contents, which the tests of reloading rely on.
 */
const people = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: index + 1, name: `תלמיד ${index + 1}`, sum: (index * 7) % 10 }));
type Person = ReturnType<typeof people>[number];
/**
 * The animation frame callback runs before the browser lays out and paints; the timeout set within
 * it normally comes after, when that frame's layout is done.
 */
const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

test('a list follows its store and tells a tap on a row from one on a button inside it', async () => {
  const store = new RecordStore(people(2));
  const [itemtap, button] = [vi.fn(), vi.fn()];
  const list = show<List<Person>>(
    <List
      records={store}
      groupOf={({ sum }) => `קבוצה ${sum}`}
      row={({ name }) => [
        <b>{name}</b>,
        <button type="button" onclick={button}>
          פרטים
        </button>,
      ]}
      onItemtap={itemtap}
    />,
  );
  // If the name were parsed as HTML, the tag would be missing from the text below. The sum of 1
  // differs from the 0 and 7 of the first two records, which makes the third group.
  store.add({ id: 9, name: '<i>', sum: 1 });
  expect(list.rowElements.map(({ textContent }) => textContent)).toEqual(['תלמיד 1פרטים', 'תלמיד 2פרטים', '<i>פרטים']);
  expect(list.querySelectorAll('.list-group')).toHaveLength(3);
  press('פרטים');
  expect([button.mock.calls.length, itemtap.mock.calls.length]).toEqual([1, 0]);
  await userEvent.click(list.querySelector('b')!);
  expect(itemtap).toHaveBeenCalledExactlyOnceWith(store.getAt(0), list.rowElements[0]);
});

describe('a long list', () => {
  // Counts the row elements made. The tests of this group share the mock, so the one that reads
  // the count clears it first.
  const make = vi.fn(() => document.createElement('div'));
  const open = (store: RecordStore<Person>) =>
    show<RowList<Person>>(
      <RowList
        records={store}
        makeRow={make}
        fillRow={(row, { id, name }) => {
          row.textContent = name;
          // Heights of 70, 100 and 40 pixels take turns, so a row's place can't be had by
          // multiplying its index by one height.
          row.style.blockSize = `${40 + (id % 3) * 30}px`;
        }}
      />,
    );
  // Asks the page what really lies 5 pixels inside the list's corner, so a gap or a row at the
  // wrong place shows up, which the order of the elements would not tell.
  const topRow = (list: HTMLElement) => {
    const { left, top } = list.getBoundingClientRect();
    return document.elementFromPoint(left + 5, top + 5)?.textContent;
  };

  test('builds only the rows in view and uses them again, whatever their heights', async () => {
    make.mockClear();
    const store = new RecordStore(people(5000));
    const list = open(store);
    await frame();
    expect(topRow(list)).toBe('תלמיד 1');
    // Steps of 350 in a view of 400 pixels overlap by 50. At 70 pixels on average some 285 rows
    // pass by, so fewer than 30 elements made means that they were used again.
    for (let y = 0; y < 20_000; y += 350) {
      list.scrollTop = y;
      await frame();
    }
    expect(make.mock.calls.length).toBeLessThan(30);
    // getAt counts from 0, so this is the record with id 3001, far below the rows that have been
    // scrolled through.
    list.reveal(store.getAt(3000)!);
    await frame();
    expect(list.textContent).toContain('תלמיד 3001');
    list.reveal(store.getAt(4999)!);
    await frame();
    expect(list.textContent).toContain('תלמיד 5000');
    // The list stands at its end when all but two records go; it has to come back to them and keep
    // no spare row with old text.
    store.filterBy(({ id }) => id < 3);
    await frame();
    expect(list.textContent).toBe('תלמיד 1תלמיד 2');
  });

  test('a row that a finger is on stays that of its record, whatever order the list is loaded anew in', async () => {
    const list = open(new RecordStore(people(5)));
    await frame();
    const row = [...list.querySelectorAll<HTMLElement>('[data-row]')].find((one) => one.textContent === 'תלמיד 2')!;
    // New objects, in the order 5, 4, 3, 2, 1. Record 2 moves from index 1 to 3; an element reused
    // by position would now show record 4.
    list.records = people(5).reverse();
    await frame();
    expect([row.isConnected, row.textContent]).toEqual([true, 'תלמיד 2']);
  });

  test('keeps its place when rows above it turn out higher than expected', async () => {
    const list = open(new RecordStore(people(500)));
    await frame();
    // The jump passes over rows that were never laid out. Going back 5 pixels may bring one in
    // with a height other than expected, and 5 pixels forward must still end at the same row.
    list.scrollTop = 9000;
    await frame();
    const before = topRow(list);
    list.scrollTop -= 5;
    await frame();
    list.scrollTop += 5;
    await frame();
    expect(topRow(list)).toBe(before);
  });
});

test('columns are sorted downwards first, then the other way, whichever header is tapped', async () => {
  const store = new RecordStore(people(10));
  const itemtap = vi.fn();
  const list = show<ColumnList<Person>>(
    <ColumnList
      records={store}
      columns={[
        { title: 'שם', width: '60%', field: 'name' },
        { title: 'סכום', width: '40%', field: 'sum', renderer: ({ sum }) => `${sum} ₪` },
      ]}
      onItemtap={itemtap}
    />,
  );
  await frame();
  press('סכום');
  expect(list.items.map(({ sum }) => sum)).toEqual([9, 8, 7, 6, 5, 4, 3, 2, 1, 0]);
  // The direction belongs to the list, not to a header: this is the second tap, so it sorts
  // upwards although the header is tapped for the first time. Downwards, the name with 9 would
  // lead.
  press('שם');
  expect(list.items[0]?.name).toBe('תלמיד 1');
  expect(list.querySelector('[aria-sort]')?.textContent).toBe('שם');
  await userEvent.click(list.querySelector('[role=cell]')!);
  expect(itemtap).toHaveBeenCalledExactlyOnceWith(list.items[0], expect.anything());
});

test('a list in a panel shows its rows', async () => {
  const panel = create(Panel, {
    height: '300px',
    children: <ColumnList records={people(3)} columns={[{ title: 'שם', width: '100%', field: 'name' }]} />,
  });
  // The panel is mounted without show, so it is noted here for the hook to destroy.
  shown = panel;
  panel.show();
  await vi.waitFor(() => expect(panel.querySelectorAll('[role=cell]')).toHaveLength(3));
});

describe('a table of columns', () => {
  const columns = [
    { title: 'תאריך', width: '30%', renderer: () => '28/12/26 09:05' },
    { title: 'שם', width: '30%', value: ({ name }: Person) => name.split(' ').reverse().join(' '), main: true },
    { title: 'סכום', width: '5%', field: 'sum', sortable: false },
    { title: 'מספר', width: '35%', renderer: ({ id }: Person) => <i>{`05${id}-1234567`}</i> },
  ] as const;
  const open = (records: RecordStore<Person> | Person[], width: string) => {
    const list = show<ColumnList<Person>>(<ColumnList records={records} columns={columns} />);
    list.style.inlineSize = width;
    return list;
  };

  test('folds where its words do not fit side by side; none of them breaks, and it can still be sorted', async () => {
    const store = new RecordStore<Person>();
    // Opened empty, the list can judge whether the words fit only once records come in.
    const list = open(store, '300px');
    store.add(...people(300));
    await frame();
    expect(list.classList).toContain('folded');
    const name = list.querySelector('[role=cell].main-column')!;
    const number = list.querySelector('i')!;
    expect([name.textContent, number.textContent]).toEqual(['1 תלמיד', '051-1234567']);
    expect(name.getBoundingClientRect().bottom).toBeLessThan(number.getBoundingClientRect().top);
    // An inline element has one rectangle for each line it runs over, so a single one proves that
    // the number did not break at its hyphen.
    expect(number.getClientRects()).toHaveLength(1);
    press('שם');
    // Names compare as text: sorted downwards, 99 stands before 300 because 9 is above 3.
    expect(list.items[0]?.id).toBe(99);

    list.style.inlineSize = '700px';
    await vi.waitFor(() => expect(list.classList).not.toContain('folded'));
    await frame();
    // Cells side by side share one top edge, so the set comes down to one value.
    const tops = [...list.querySelectorAll('[aria-rowindex="1"] [role=cell]')].map(
      (cell) => cell.getBoundingClientRect().top,
    );
    expect(new Set(tops).size).toBe(1);
  });

  test.each(['a store', 'an array'])('keeps sorting, place and mark when %s is loaded anew', async (kind) => {
    const load = () => (kind === 'a store' ? new RecordStore(people(300)) : people(300));
    const list = open(load(), '700px');
    press('שם');
    const moved = list.items[200]!;
    list.mark(moved);
    list.reveal(moved);
    await frame();
    const { scrollTop } = list.down(RowList)!;
    expect(scrollTop).toBeGreaterThan(3000);
    // The cell shows the words of the name in reverse order, so the number alone is looked for.
    expect(list.querySelector('.marked')?.textContent).toContain(moved.name.split(' ')[1]);
    list.renew(load());
    await frame();
    // The reloaded records are other objects, hence toEqual; the same record at index 200 shows
    // that the sorting held.
    expect(list.items[200]).toEqual(moved);
    expect(list.down(RowList)!.scrollTop).toBe(scrollTop);
    // Setting records, unlike renew, starts over: the order is that of the data again and the view
    // is at the top.
    list.records = load();
    await frame();
    expect([list.items[0]?.id, list.down(RowList)!.scrollTop]).toEqual([1, 0]);
  });
});
