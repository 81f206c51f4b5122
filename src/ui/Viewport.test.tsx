/*
 * Drives the whole viewport in a browser: first entry into an empty school, the side menu, the
 * back button, the language and the signature screen. The tests share one database, one event bus
 * and one document, so the school is emptied before each, and `showViewport` destroys its viewport
 * afterwards. Most steps go through real elements found by their Hebrew texts, while requests from
 * elsewhere are imitated by firing events on the bus. Closing takes time, so checks made right
 * after a step and checks made after a wait mean different things here.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { aTeacher, emptySchool } from '../../test/school';
import { showScreens } from '../../test/screens';
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { chooseLanguage } from '../core/languages/languages';
import { database } from '../database/Database';
import { settingsManager } from '../managers/SettingsManager';
import { teachersManager } from '../managers/TeachersManager';
import { TeacherSignature } from '../model/TeacherSignature';
import { create } from '../platform/ui/Component';
import type { TextField } from '../platform/ui/fields/TextField';
import { mask, unmask } from '../platform/ui/Mask';
import { closeTopOverlay } from '../platform/ui/Overlay';
import { SignaturePad } from '../platform/ui/signature/SignaturePad';
import { press, seen } from '../platform/ui/testing';
import { home, routes } from '../routes';
import { ask } from './ask';
import { menuEntries } from './menuEntries';
import { Viewport } from './Viewport';

/**
 * Long enough for a closing menu or overlay to finish, after which the postponed request has been
 * fired.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 450));

// The tests find buttons and rows by their Hebrew texts, so a language left over from another test
// would break them.
beforeEach(async () => {
  await emptySchool();
  await chooseLanguage('Hebrew');
});

/**
 * Also guards against leaks: once the viewport is destroyed, the bus must have as many listeners
 * as before it was created. The cleanup is registered before `open`, so it runs even if opening
 * fails.
 */
async function showViewport(): Promise<Viewport> {
  await home();
  const listening = eventCentral.size;
  const viewport = create(Viewport, { routes, home });
  document.body.append(viewport);
  onTestFinished(() => {
    viewport.destroy();
    expect(eventCentral.size).toBe(listening);
  });
  await viewport.open();
  return viewport;
}

test('a new school enters its first teacher, and the home screen follows', async () => {
  const { navigation } = await showViewport();
  expect(navigation.checkVisibility()).toBe(false);
  const form = seen('.new-user')!;
  const fill = (name: string, value: string) => {
    const field = [...form.querySelectorAll<TextField>('.text-field')].find((found) => found.name === name)!;
    field.value = value;
  };
  // Submits and answers the message that was shown. The form's button and the message's have the
  // same text, so the first press submits and the second closes the message; the text is read in
  // between, while the dialog still exists.
  const refused = async () => {
    press('אישור');
    await vi.waitFor(() => expect(seen('dialog p')).toBeDefined());
    const message = seen('dialog p')!.textContent;
    press('אישור');
    await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
    return message;
  };
  fill('firstName', 'רון');
  // Only the last digit differs from the number used below. This one is refused although the last
  // name is missing too, which shows that the identity number is checked first.
  fill('idNum', '123456789');
  expect(await refused()).toBe('מספר תעודת זהות אינו תקין');
  fill('idNum', '123456782');
  expect(await refused()).toBe('יש להזין שם משפחה');
  fill('lastName', 'אלון');
  // Enter in a field submits the form without a tap on its button.
  form.querySelector('input')!.focus();
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() => expect(navigation.activeView?.checkVisibility()).toBe(true), { timeout: 10_000 });
  expect(form.isConnected).toBe(false);
  expect(await database.loadNumberOfTeachers()).toBe(1);
});

test('five quick taps on the form offer a made-up school', async () => {
  const { navigation } = await showViewport();
  const tap = async (times: number) => {
    for (let count = 0; count < times; count++) seen('.new-user h1')!.click();
    // Outlasts the 1000 ms after which `NewUser` judges a series, so each call is a series of its
    // own.
    await new Promise((resolve) => setTimeout(resolve, 1100));
  };
  // One tap too many must not offer anything. It also proves the reset: without it, the next five
  // would bring the count to 11.
  await tap(6);
  expect(document.querySelector('dialog')).toBeNull();
  await tap(5);
  press('כן');
  await vi.waitFor(() => expect(navigation.activeView?.checkVisibility()).toBe(true), { timeout: 10_000 });
  expect(await database.number('SELECT COUNT(*) FROM students')).toBe(40);
});

describe('in a school with a teacher', () => {
  // Runs after the outer hook has emptied the school, so the viewport finds a teacher and shows
  // its navigation instead of the form.
  beforeEach(async () => {
    await aTeacher();
  });

  test('the menu requests what was tapped first, when it has closed', async () => {
    const viewport = await showViewport();
    const requested = vi.fn();
    for (const event of [controllerEvents.ChartsRequested, controllerEvents.QueriesRequested]) {
      // Cleanups run in reverse order, so these listeners are gone before `showViewport` compares
      // the number of listeners.
      onTestFinished(eventCentral.listen(event, (_sender, { eventId }) => requested(eventId)));
    }
    press('תפריט');
    expect(viewport.isMenuOpen).toBe(true);
    // The rows are looked up once, so the second tap still reaches its row while the menu is
    // closing.
    const rows = [...viewport.querySelectorAll<HTMLElement>('.side-menu .list-row')];
    const tap = (text: string) => rows.find((row) => row.textContent === text)!.click();
    // All but the branches, for which there have to be several teachers.
    expect(rows).toHaveLength(menuEntries.length - 1);
    tap('תרשימים');
    tap('שאילתות');
    expect(viewport.isMenuOpen).toBe(false);
    // The menu counts as closed at once, but the request waits until the closing has ended; the
    // second tap is dropped.
    expect(requested).not.toHaveBeenCalled();
    await settle();
    expect(requested.mock.calls).toEqual([['evtChartsRequested']]);
    await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('תרשימים'));
    closeTopOverlay();
    await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
    viewport.toggleMenu();
    // A request that doesn't come from the menu closes it too, without a wait.
    eventCentral.fire(null, new calendarEvents.FastLessonSchedulingRequested({ studentId: 1 }));
    expect(viewport.isMenuOpen).toBe(false);
  });

  test('branches are offered as long as there are several teachers', async () => {
    const viewport = await showViewport();
    const offered = () =>
      [...viewport.querySelectorAll('.side-menu .list-row')].some((row) => row.textContent === 'סניפים');
    expect(offered()).toBe(false);
    const teacher = await teachersManager.saveTeacher(await aTeacher());
    // The event is fired by hand, and the row is expected right after it, so the menu has to react
    // within the firing.
    eventCentral.fire(null, new controllerEvents.TeacherCreated({ teacher }));
    expect(offered()).toBe(true);
    // The teacher stays stored but is out of use, so it is the active ones that count.
    teacher.isActive = 0;
    await teachersManager.saveTeacher(teacher);
    eventCentral.fire(null, new controllerEvents.TeacherEdited({ teacherId: teacher.id }));
    expect(offered()).toBe(false);
  });

  test('the keyboard walks through the menu and comes back from it', async () => {
    const viewport = await showViewport();
    const button = seen('[aria-label=תפריט]', viewport.navigation)!;
    button.focus();
    await userEvent.keyboard('{Enter}{ArrowDown}');
    expect(document.activeElement?.textContent).toBe('צור תלמיד');
    await userEvent.keyboard('{Escape}');
    // The focus returns to the button that opened the menu, so that a keyboard user goes on from
    // the same place.
    expect([viewport.isMenuOpen, document.activeElement]).toEqual([false, button]);
  });

  test('the back button closes what lies on top, and nothing under a mask', async () => {
    const { navigation } = await showViewport();
    const back = async () => {
      // Imitates the browser's back button by its event alone; the real history doesn't move.
      window.dispatchEvent(new PopStateEvent('popstate'));
      await settle();
    };
    // The number of stacked views, then that of open dialogs: [2, 1] is a second screen with one
    // dialog over it.
    const open = () => [navigation.views.length, document.querySelectorAll('dialog[open]').length];
    eventCentral.fire(null, new controllerEvents.AboutRequested());
    await vi.waitFor(() => expect(navigation.views).toHaveLength(2));
    eventCentral.fire(null, new controllerEvents.IconsCalendarRequested());
    await vi.waitFor(() => expect(open()).toEqual([2, 1]));
    await back();
    expect(open()).toEqual([2, 0]);
    mask();
    await back();
    // The mask is an open dialog itself, hence the 1. Going back closes neither it nor the screen
    // beneath.
    expect(open()).toEqual([2, 1]);
    unmask();
    await back();
    expect(open()).toEqual([1, 0]);
    // The last view stays, however often the user goes back.
    await back();
    expect(open()).toEqual([1, 0]);
  });
});

test('the menu speaks the language that the user has chosen', async () => {
  await settingsManager.init();
  const viewport = await showViewport();
  const menu = viewport.querySelector('.side-menu')!;
  expect(menu.textContent).toContain('הגדרות');
  await settingsManager.setUserSetting('language', 'Arabic');
  // The menu that is already on show changes its texts; no new viewport is made.
  await vi.waitFor(() => expect(menu.textContent).toContain('اعدادات'));
  expect(menu.textContent).not.toContain('הגדרות');
});

test('every line of the menu has an answer', () => {
  const answered = new Set(routes.map(({ event }) => event));
  // A set drops duplicates, so equal sizes mean that no event has two routes.
  expect(answered.size).toBe(routes.length);
  // Comparing the list itself, not its length, makes a failure name the entries that lack a route.
  expect(menuEntries.filter(({ request }) => !answered.has(request))).toEqual([]);
});

test('a signature goes into the record that was handed over, and an untouched pad removes it', async () => {
  const navigation = await showScreens();
  const teacherSignature = new TeacherSignature({ teacherId: 1, signature: 'data:image/png;base64,old' });
  const { SignatureCreated, SignatureCreationRequested } = controllerEvents;
  const sign = async (image: string) => {
    // Not awaited yet: the answer comes only when the screen completes, which the press below
    // brings about.
    const answer = ask(
      null,
      new SignatureCreationRequested({ title: 'חתימת מורה', teacherSignature }),
      SignatureCreated,
    );
    await vi.waitFor(() => expect(navigation.activeView?.title).toBe('חתימת מורה'));
    // Replaces what this one pad returns, so nothing has to be drawn.
    vi.spyOn(navigation.activeView!.get(SignaturePad), 'getSignatureAsImage').mockReturnValue(image);
    press('אישור');
    // Compares identity: the event has to carry the very object that was handed over, not a copy.
    expect((await answer)?.teacherSignature).toBe(teacherSignature);
  };
  await sign('data:image/png;base64,new');
  expect(teacherSignature.signature).toBe('data:image/png;base64,new');
  // The empty image has to overwrite the one signed before, not be skipped as if nothing had been
  // given.
  await sign('');
  expect(teacherSignature.signature).toBe('');
});
