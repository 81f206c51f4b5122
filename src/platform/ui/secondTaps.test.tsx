/*
 * Checks which quick second taps are let through and which are swallowed, on views, dialogs, bars
 * and lists. The import of DOUBLE_TAP also loads the listener on the window that does the
 * swallowing. Each test begins with a fresh navigation on one screen, and with a pause, so that no
 * tap from the test before counts as the first of two.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Button } from './Button';
import { create } from './Component';
import { ColumnList } from './lists/ColumnList';
import { confirm } from './messageBox';
import { NavigationView } from './NavigationView';
import { DOUBLE_TAP } from './secondTaps';
import { seen } from './testing';
import { View } from './View';

/**
 * Taps the first visible button of that label or text. The event has to be of type "touch", as
 * others are ignored by the listener, and without coordinates every tap lands at 0, 0, so all of
 * them count as near each other.
 */
const tap = (name: string) => {
  const button = [...document.querySelectorAll('button')].find(
    (one) => one.checkVisibility() && (one.ariaLabel === name || one.textContent === name),
  );
  button!.dispatchEvent(new PointerEvent('click', { bubbles: true, cancelable: true, pointerType: 'touch' }));
};
const pause = () => new Promise((resolve) => setTimeout(resolve, DOUBLE_TAP));

let navigation: NavigationView;
beforeEach(async () => {
  navigation = create(NavigationView);
  document.body.append(navigation);
  onTestFinished(() => navigation.destroy());
  await navigation.push(create(View, { title: 'יומן', confirmButtonVisible: true }));
  await pause();
});

test('the second of two quick taps confirms neither the screen beneath nor a question', async () => {
  // As the calendar holds its list of students.
  navigation.activeView!.append(create(View));
  const beneath = create(View, { title: 'תלמיד', confirmButtonVisible: true });
  await navigation.push(beneath);
  const confirmed = vi.fn();
  beneath.on('confirm', confirmed);
  const editor = create(View, { title: 'עריכה', confirmButtonVisible: true });
  editor.on('confirm', () => void navigation.close(editor));
  await navigation.push(editor);
  tap('אישור');
  // The editor is closed by now, so this tap meets the confirm button of the view beneath, which
  // is another surface, and is swallowed.
  tap('אישור');
  expect([navigation.activeView, confirmed.mock.calls.length]).toEqual([beneath, 0]);
  await pause();

  let answer: Promise<boolean> | undefined;
  beneath.on('confirm', () => {
    answer = confirm('', 'להמשיך?');
  });
  tap('אישור');
  // Comes too soon after the tap that opened the question, so the dialog must still be there; the
  // same tap after a pause answers it.
  tap('כן');
  expect(seen('dialog')?.textContent).toContain('להמשיך?');
  await pause();
  tap('כן');
  expect(await answer).toBe(true);
});

test('quick taps all reach one button, but not the one that takes its place', async () => {
  const more = vi.fn();
  // Each button destroys itself, so the next one is what the following tap finds.
  const lines = [1, 2, 3].map(() => create(Button, { text: 'הסר', onTap: (button) => button.destroy() }));
  navigation.activeView!.append(create(Button, { text: 'עוד', onTap: more }), ...lines);
  for (let taps = 0; taps < 3; taps++) tap('עוד');
  expect(more).toHaveBeenCalledTimes(3);
  await pause();
  for (let taps = 0; taps < 3; taps++) tap('הסר');
  // A swallowed tap renews the time of the first, so the third tap is held back as well.
  expect(lines.map(({ isDestroyed }) => isDestroyed)).toEqual([true, false, false]);
});

test('two quick taps on the plus of the bar add once', async () => {
  const add = vi.fn();
  await navigation.push(create(View, { addButtonVisible: true, onAddItem: add }));
  // Nothing moves after this tap, so the second would pass as meant for the same button, were it
  // not for the class "once".
  tap('הוסף');
  tap('הוסף');
  expect(add).toHaveBeenCalledOnce();
  await pause();
  tap('הוסף');
  expect(add).toHaveBeenCalledTimes(2);
});

test('two quick taps on back lead back twice', async () => {
  for (const title of ['רשימה', 'עריכה']) await navigation.push(create(View, { title }));
  tap('חזור');
  tap('חזור');
  // The second tap falls on another view than the first, yet counts, and leads past the list to
  // the first screen.
  expect(navigation.activeView?.title).toBe('יומן');
});

test('a second quick tap on the heading of a column turns the order round', () => {
  const names = ['אורי', 'נועה', 'דנה'].map((name) => ({ name }));
  const list = create(ColumnList<{ name: string }>, { columns: [{ title: 'שם', width: '100%', field: 'name' }] });
  navigation.activeView!.append(list);
  list.records = names;
  tap('שם');
  tap('שם');
  // Had the second tap been swallowed, the names would still stand in the order that the first one
  // gave them.
  expect(list.items.map(({ name }) => name)).toEqual(['אורי', 'דנה', 'נועה']);
});
