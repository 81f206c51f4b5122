/*
 * Checks how requests for screens behave once the screens are shown. The first test fires requests
 * that an empty school cannot serve, and expects a dialog with the reason and no new view. The
 * second opens two student lists on top of each other and checks that a choice reaches only the
 * list it was made in.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { emptySchool } from '../test/school';
import { showScreens } from '../test/screens';
import { controllerEvents } from './core/events/controllerEvents';
import { eventCentral } from './core/events/EventCentral';
import { create } from './platform/ui/Component';
import { press, seen } from './platform/ui/testing';
import { chooseStudent } from './students/list/chooseStudent';
import { Router } from './ui/router/Router';
import { Screen } from './ui/Screen';

const events = controllerEvents;

beforeEach(async () => {
  await emptySchool();
});

test.each([
  [new events.StudentCreationRequested(), 'אין רכבים פעילים במערכת'],
  [new events.MileageEditRequested(), 'אין רכבים פעילים במערכת'],
  [new events.MonthlyTestsRequested(), 'יש לקבוע שעות סטנדרטיות לטסטים תחת הגדרות'],
  [new events.SponsorInvoiceCreationRequested(), 'אין גוף מימון במערכת'],
  [new events.SponsorReceiptCreationRequested(), 'אין גוף מימון במערכת'],
  [new events.ClientInvoiceCreationRequested(), 'אין לקוחות במערכת'],
  [new events.EntryEditRequested({ modelName: 'Invoice' }), 'צפייה בחשבוניות גוף מימון תתאפשר בגרסאות הבאות'],
])('$eventId tells what the school lacks and opens nothing', async (request, message) => {
  const navigation = await showScreens();
  eventCentral.fire(null, request);
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain(message));
  press('אישור');
  // The dialog has to be gone before the views are counted, so that the count shows what remains
  // after it is confirmed.
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  expect(navigation.views).toHaveLength(1);
});

test('a list answers with the student chosen in it, not in another, and with none when it is left', async () => {
  const navigation = await showScreens();
  const router = new Router(navigation, []);
  const choose = async () => {
    const chosen = chooseStudent(router, { screen: async () => Screen }, {});
    const above = navigation.views.length;
    // Waits until the list is really on top; otherwise `activeView` below could still be the view
    // beneath it.
    await vi.waitFor(() => expect(navigation.views.length).toBe(above + 1));
    // The promise travels inside an object because an async function would wait for a bare one,
    // and it settles only after a choice or on leaving.
    return { chosen, list: navigation.activeView as Screen };
  };
  const first = await choose();
  const second = await choose();
  second.list.fire(new events.StudentSelected({ studentId: 7 }));
  expect(await second.chosen).toMatchObject({ studentId: 7 });
  // Answering closes the second list and brings the first back, still unanswered.
  expect(navigation.activeView).toBe(first.list);
  // Fired from a screen that is not the list, so student 8 must neither close the first list nor
  // become its answer.
  eventCentral.fire(create(Screen), new events.StudentSelected({ studentId: 8 }));
  expect(navigation.activeView).toBe(first.list);
  press('חזור');
  expect(await first.chosen).toBeUndefined();
});
