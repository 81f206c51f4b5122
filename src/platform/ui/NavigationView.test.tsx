/*
 * Runs navigation, tabs and segmented buttons in a real document and works them by the texts on
 * their buttons, as a user would. The navigation tests share `navigation` and `home`, made afresh
 * before each; the tab and button tests build their own. Some calls are awaited and others checked
 * straight after, which tells what must hold at once from what may wait for a slide.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { Button } from './Button';
import { create } from './Component';
import { mask, unmask } from './Mask';
import { NavigationView } from './NavigationView';
import { SegmentedButton } from './SegmentedButton';
import { Tab, TabPanel } from './TabPanel';
import { press, seen } from './testing';
import { View } from './View';

describe('a navigation view', () => {
  let navigation: NavigationView;
  let home: View;
  beforeEach(async () => {
    navigation = create(NavigationView);
    document.body.append(navigation);
    home = create(View, { title: 'יומן' });
    await navigation.push(home);
  });
  afterEach(() => navigation.destroy());

  test('shows the title and buttons of the view on top, as they change', async () => {
    const editor = create(View, { title: 'עריכה', trashButtonVisible: true });
    const [confirm, trash] = [vi.fn(), vi.fn()];
    editor.on('confirm', confirm);
    editor.on('trash', trash);
    await navigation.push(editor);
    // `editor` asked for a trash button only, so there is no confirm button to press until
    // `confirmButtonVisible` is set.
    expect(() => press('אישור')).toThrow();
    editor.confirmButtonVisible = true;
    editor.title = 'עריכת שיעור';
    press('אישור');
    press('מחק');
    expect([confirm.mock.calls.length, trash.mock.calls.length]).toEqual([1, 1]);
    expect(seen('h1')?.textContent).toBe('עריכת שיעור');
    // Nothing is awaited here: title and buttons must be those of `home` right after the press.
    press('חזור');
    expect(seen('h1')?.textContent).toBe('יומן');
    expect(() => press('מחק')).toThrow();
  });

  test('pops several views, never the first, and destroys them when they have slid away', async () => {
    const views = [1, 2, 3].map((n) => create(View, { title: String(n) }));
    for (const view of views) void navigation.push(view);
    const shown = vi.fn();
    home.on('show', shown);
    await vi.waitFor(() => expect(home.hidden).toBe(true));
    // Nine is more than the three views above `home`, so the count has to stop there.
    const popped = navigation.pop(9);
    expect(navigation.activeView).toBe(home);
    // The two covered views go at once; the third is the one sliding away and lives until `popped`
    // resolves.
    expect(views.map(({ isDestroyed }) => isDestroyed)).toEqual([true, true, false]);
    await popped;
    expect(views[2]!.isDestroyed).toBe(true);
    expect(shown).toHaveBeenCalledOnce();
    await navigation.pop();
    expect(home.isDestroyed).toBe(false);
  });

  test('is come back to on the next morning, not after each glance at another application', async () => {
    // Only `Date` is faked, so the timers that `waitFor` needs still run.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02 21:00') });
    onTestFinished(() => void vi.useRealTimers());
    // The one from `beforeEach` was made under the real clock; its successor starts at 21:00.
    navigation.destroy();
    navigation = create(NavigationView);
    document.body.append(navigation);
    const view = create(View);
    void navigation.push(view);
    const back = vi.fn();
    view.whenBack(back);
    // `whenBack` lets the first `show` pass and only then listens with `back`, so this arms it
    // without running it.
    view.emit('show');
    // 23:00 is still the same day, 07:00 is the next and counts, 08:00 is that day again: one call
    // in all.
    for (const now of ['2026-03-02 23:00', '2026-03-03 07:00', '2026-03-03 08:00']) {
      vi.setSystemTime(new Date(now));
      document.dispatchEvent(new Event('visibilitychange'));
    }
    expect(back).toHaveBeenCalledOnce();

    // A question that was left open is about what stands behind it.
    const question = (<dialog />) as HTMLDialogElement;
    document.body.append(question);
    question.showModal();
    vi.setSystemTime(new Date('2026-03-04 07:00'));
    document.dispatchEvent(new Event('visibilitychange'));
    expect(back).toHaveBeenCalledOnce();
    question.close();
    // A dialog fires `close` in a later task, so the call that was held back can't be expected
    // straight away.
    await vi.waitFor(() => expect(back).toHaveBeenCalledTimes(2));
    question.remove();
  });

  test('closes that very view, even one beneath another', async () => {
    const [list, editor] = [create(View, { title: 'רשימה' }), create(View, { title: 'עריכה' })];
    await navigation.push(list);
    await navigation.push(editor);
    await navigation.close(list);
    expect(navigation.views).toEqual([home, editor]);
    // Destroyed directly, without `pop` or `close`, and still `home` must be active and visible at
    // once.
    editor.destroy();
    expect(navigation.activeView).toBe(home);
    expect(home.checkVisibility()).toBe(true);
  });

  test('takes the keyboard along into a view that was masked when it came, and back to its place', async () => {
    const editor = create(View, { title: 'עריכה' });
    home.append(create(Button, { text: 'קודם' }), create(Button, { text: 'ערוך' }));
    // The native button inside the second `Button`, so focus that merely returned to the first one
    // would fail the test.
    const edit = home.querySelector<HTMLElement>('.button:last-child > button')!;
    edit.focus();
    mask();
    await navigation.push(editor);
    unmask();
    await vi.waitFor(() => expect(document.activeElement).toBe(editor));
    await navigation.pop();
    expect(document.activeElement).toBe(edit);
  });
});

test('tabs fill themselves when first opened and are switched, hidden and disabled by code', () => {
  const change = vi.fn();
  const fill = vi.fn(() => 'מסמכים');
  const panel = (
    <TabPanel active="second" onActiveitemchange={change}>
      <Tab title="ראשון" />
      <Tab name="second" title="שני" />
      <Tab name="third" title="שלישי" fill={fill} />
    </TabPanel>
  ) as TabPanel;
  document.body.append(panel);
  const [first, second, third] = panel.tabs as [Tab, Tab, Tab];
  expect(panel.activeTab).toBe(second);
  expect(change).not.toHaveBeenCalled();
  // Disabling stops the user's press but not code: setting `active` below still opens the tab.
  third.disabled = true;
  press('שלישי');
  expect(panel.activeTab).toBe(second);
  panel.active = 'third';
  expect(third.textContent).toBe('מסמכים');
  expect(change).toHaveBeenCalledExactlyOnceWith(panel, third, second);
  first.hidden = true;
  expect(() => press('ראשון')).toThrow();
  third.destroy();
  expect(panel.activeTab).toBe(second);
  panel.destroy();
});

test('segmented buttons tell of the one released and the one pressed, by tap or by code', () => {
  const told: string[] = [];
  const group = create(SegmentedButton, {
    options: [
      { name: 'day', text: 'יום' },
      { name: 'week', text: 'שבוע' },
    ],
    pressed: 'day',
    onToggle: (_, { name }, pressed) => told.push(`${name} ${pressed}`),
  });
  document.body.append(group);
  press('שבוע');
  // Without `allowDepress`, a press on the button that is already down neither releases it nor
  // tells of anything.
  press('שבוע');
  expect(told).toEqual(['day false', 'week true']);
  group.pressed = 'day';
  expect(told.slice(2)).toEqual(['week false', 'day true']);
  group.allowDepress = true;
  press('יום');
  expect(group.pressedNames).toEqual([]);
  group.destroy();
  // `create` sets `disabled` before it builds the children in, so the state has to reach buttons
  // that come after it.
  const closed = create(SegmentedButton, { disabled: true, children: create(Button, { name: 'day' }) });
  expect(closed.buttons[0]?.disabled).toBe(true);
});
