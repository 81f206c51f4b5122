/*
 * Tests an ordered list in a real navigation, with a small list of texts and an editor that only
 * reports completion. `stored` plays the database: the tests change it directly, and the list
 * shows the change only once it has loaded again. Before each test there are 80 new texts and a
 * plain screen beneath the list, which is where confirming the list leads.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { arrives, holdRow, tapRow } from '../../test/screens';
import { controllerEvents } from '../core/events/controllerEvents';
import { InstantText } from '../model/InstantText';
import { RecordStore } from '../platform/RecordStore';
import { ActionSheet, create, NavigationView, RowList } from '../platform/ui';
import { press, seen } from '../platform/ui/testing';
import { OrderedListScreen } from './OrderedListScreen';
import { Router } from './router/Router';
import { opens } from './router/route';
import { Screen } from './Screen';

const { InstantTextEdited, InstantTextEditionRequested, InstantTextListEdited } = controllerEvents;

let stored: InstantText[];
const saveOrder = vi.fn();

class TextsList extends OrderedListScreen<InstantText> {
  static override readonly tag: string = 'texts-list';
  protected override readonly columns = [{ title: 'תוכן', width: '100%', field: 'text' }] as const;
  protected override readonly menu = ActionSheet;
  protected override readonly saveOrder = saveOrder;

  protected override load() {
    // Each load makes new instances. A change to `stored` therefore can't reach the rows by
    // itself, and a reload can be told by the identity of a row's record.
    return Promise.resolve(new RecordStore(stored.map((text) => new InstantText(text.getData()))));
  }
  protected override completion() {
    return new InstantTextListEdited();
  }
  protected override actions(text: InstantText) {
    const request = new InstantTextEditionRequested({ instantTextId: text.id });
    return [...this.moves(text), { text: 'ערוך', tap: () => this.edit(request) }];
  }
  protected override addItem() {
    return this.edit(new InstantTextEditionRequested({ instantTextId: 0 }));
  }
  /**
   * Leaves a visible trace in the title, by which a hold can be told from a tap.
   */
  protected override hold(text: InstantText) {
    this.title = text.text;
  }
}

class TextEditor extends Screen {
  static override readonly tag: string = 'text-editor-of-a-test';
  /**
   * Saves nothing: a test that wants an edit to show writes it to `stored` before confirming.
   */
  protected override confirm() {
    this.complete(new InstantTextEdited({ instantTextId: this.recordId }));
  }
}

let navigation: NavigationView;
const rows = () => navigation.get(RowList<InstantText>);
/**
 * Asks the page what is drawn just inside the list's top left corner, so it tells what the user
 * sees, which the list's items alone can't.
 */
const topRow = () => {
  const { left, top } = rows().getBoundingClientRect();
  return document.elementFromPoint(left + 50, top + 5)?.textContent;
};

beforeEach(async () => {
  saveOrder.mockReset();
  // Ids count from 1 and places from 0, so the record with id 47 is `stored[46]`.
  stored = Array.from({ length: 80 }, (_, i) => new InstantText({ id: i + 1, text: `מסרון ${i + 1}`, orderIndex: i }));
  navigation = create(NavigationView);
  document.body.append(navigation);
  new Router(navigation, [
    opens(InstantTextEditionRequested, {
      screen: async () => TextEditor,
      config: ({ instantTextId }) => ({ recordId: instantTextId, title: 'ערוך', confirmButtonVisible: true }),
    }),
  ]);
  // The tests share one document, so a navigation left behind would be found by the next one's
  // lookups.
  onTestFinished(() => navigation.destroy());
  await navigation.push(create(Screen, { title: 'יומן' }));
  await navigation.push(create(TextsList, { title: 'מסרונים', addButtonVisible: true }));
  await vi.waitFor(() => expect(rows().items).toHaveLength(80));
});

test('an edited record is listed as it is now, at the place where the user was', async () => {
  press('תוכן');
  rows().scrollTop = 1500;
  const top = await vi.waitFor(() => {
    // Only 40 to 79 match, which shows that the list has really scrolled away from its beginning.
    expect(topRow()).toMatch(/^מסרון [4-7]\d$/);
    return topRow();
  });
  const shown = rows().items.find(({ text }) => text === top)!;
  await tapRow(navigation, top!);
  press('ערוך');
  await arrives(navigation, 'ערוך');
  stored[shown.id - 1]!.text = `${top} חדש`;
  press('אישור');
  await arrives(navigation, 'מסרונים');
  await vi.waitFor(() => expect(topRow()).toBe(`${top} חדש`));
});

test('a list that comes to the front over the editor that it opened is up to date and still leads there', async () => {
  const list = navigation.activeView!;
  press('הוסף');
  await arrives(navigation, 'ערוך');
  stored[0]!.text = 'חדש';
  // The editor stays open beneath, so its request is still unanswered. The list has to reload
  // without waiting for it.
  navigation.raise(list);
  await vi.waitFor(() => expect(rows().items[0]?.text).toBe('חדש'));
  press('הוסף');
  await arrives(navigation, 'ערוך');
});

test('a record is moved step by step, marked and in sight, and the order is stored on confirmation', async () => {
  await tapRow(navigation, 'מסרון 2');
  press('הזז למעלה');
  // The first press takes the record from place 1 to 0. The second finds it at the top and has to
  // leave it there.
  press('הזז למעלה');
  expect(
    rows()
      .items.slice(0, 3)
      .map(({ id }) => id),
  ).toEqual([2, 1, 3]);
  // Thirty steps from place 0 lead to place 30. The menu stays open in between, so the row isn't
  // tapped again.
  for (let step = 0; step < 30; step++) press('הזז למטה');
  expect(rows().items[30]?.id).toBe(2);
  const marked = seen('.marked')!;
  expect(marked.textContent).toBe('מסרון 2');
  // The marked row has to end above the menu, or the user couldn't see what is being moved.
  expect(marked.getBoundingClientRect().bottom).toBeLessThan(seen('dialog')!.getBoundingClientRect().top);
  seen('dialog')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  await vi.waitFor(() => expect(seen('.marked')).toBeUndefined());
  press('אישור');
  await arrives(navigation, 'יומן');
  const [order] = saveOrder.mock.calls[0] as [RecordStore<InstantText>];
  // The record's own `orderIndex` has to follow its place: it began as 1.
  expect(order.getAt(30)).toMatchObject({ id: 2, orderIndex: 30 });
});

test('moves that are not stored yet outlast an editor', async () => {
  await tapRow(navigation, 'מסרון 2');
  press('הזז למעלה');
  press('ערוך');
  await arrives(navigation, 'ערוך');
  const before = rows().items[0];
  press('אישור');
  // A different object in the first row proves that the list was loaded anew. Only then does the
  // id show that the move outlived the reload, since `stored` still has the old order.
  await vi.waitFor(() => expect(rows().items[0]).not.toBe(before));
  expect(rows().items[0]?.id).toBe(2);
  await arrives(navigation, 'מסרונים');
});

test('what another screen has changed is listed when the user comes back', async () => {
  const list = navigation.activeView!;
  await navigation.push(create(Screen, { title: 'אחר' }));
  // Waits until the list is really out of sight, so that the pop counts as coming back to it.
  await vi.waitFor(() => expect(list.hidden).toBe(true));
  stored[0]!.text = 'חדש';
  await navigation.pop();
  await vi.waitFor(() => expect(rows().items[0]?.text).toBe('חדש'));
});

test('a hold has a meaning of its own and offers no actions', async () => {
  await holdRow(navigation, 'מסרון 1', 'מסרון 1');
  // A tap would have opened the menu as a dialog, so its absence shows that the hold wasn't taken
  // for a tap too.
  expect(seen('dialog')).toBeUndefined();
});
