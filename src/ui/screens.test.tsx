/*
 * Tests the path from a request on the event bus through the Router to a screen and back to
 * whoever asked. A small editor and a few plain screens stand in for the real ones, with a map as
 * storage. Each test starts with one calendar screen at the bottom, so the view counts below
 * include it. Screens open asynchronously, so the tests wait for a title, a view count or the mask
 * before they go on. After each test the number of bus listeners must be what it was before.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { BusEvent } from '../core/events/event';
import { Client } from '../model/Client';
import { Place } from '../model/Place';
import { create } from '../platform/ui/Component';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { Form } from '../platform/ui/fields/Form';
import { TextField } from '../platform/ui/fields/TextField';
import { isMasked } from '../platform/ui/Mask';
import { NavigationView } from '../platform/ui/NavigationView';
import { press, seen } from '../platform/ui/testing';
import { ask } from './ask';
import { EditorScreen } from './EditorScreen';
import { Router } from './router/Router';
import { opens } from './router/route';
import { Screen } from './Screen';

const { PickupPlaceCreated, PickupPlaceEditViewDestroyed, PickupPlaceEdited, PickupPlaceEditionRequested } =
  controllerEvents;

/** The places that are stored, in place of a service. */
const stored = new Map<number, Place>();
/**
 * The 20 ms keep a save running long enough for further taps to arrive during it.
 */
const save = vi.fn(async (place: Place) => {
  await new Promise((resolve) => setTimeout(resolve, 20));
  // A place without an id gets the next number: with 1 and 2 stored it becomes 3.
  place.id ||= stored.size + 1;
  stored.set(place.id, place);
});

/**
 * A mock, so that a test can tell whether the editor got as far as preparing.
 */
const prepare = vi.fn(() => true);

/**
 * The smallest editor that takes part in the whole course: load, validate, prepare, save and
 * complete.
 */
class PlaceEditor extends EditorScreen<Place> {
  static override readonly tag: string = 'place-editor';
  protected override build(): void {
    this.title = this.recordId ? 'ערוך נקודת איסוף' : 'צור נקודת איסוף';
    this.append(
      <Form>
        <FieldSet>
          <TextField name="name" label="שם" />
        </FieldSet>
      </Form>,
    );
  }

  /**
   * Undefined for an id that is no longer stored, which is how the editor learns that its record
   * was deleted.
   */
  protected override load() {
    return this.recordId ? stored.get(this.recordId) : new Place();
  }

  /**
   * A text is the reason for refusing; undefined lets the save go on.
   */
  protected override validate() {
    return this.get(TextField, 'name').value ? undefined : 'יש להכניס שם למקום האיסוף';
  }

  protected override prepare() {
    return prepare();
  }

  protected override save(place: Place) {
    return save(place);
  }

  /**
   * The id is read after the save, since a new place has none before it.
   */
  protected override completion({ id: pickupPlaceId }: Place, isNew: boolean) {
    return isNew ? new PickupPlaceCreated({ pickupPlaceId }) : new PickupPlaceEdited({ pickupPlaceId });
  }
}

/**
 * Declares client so that a route's config may set it: the typing of opens admits only what the
 * screen has.
 */
class ClientLetter extends Screen {
  static override readonly tag: string = 'client-letter';
  client: Client | undefined;
}

const routes = [
  opens(PickupPlaceEditionRequested, {
    // The class is at hand, so a promise of it takes the place of an import.
    screen: async () => PlaceEditor,
    // Passing the id as recordId lets the router find the editor by its record; 0 stands for a new
    // place.
    config: ({ pickupPlaceId }) => ({ recordId: pickupPlaceId }),
    gone: PickupPlaceEditViewDestroyed,
  }),
  opens(controllerEvents.EditSettingsRequested, {
    screen: async () => Screen,
    // Unlike the queries screen below, this one has a confirm button; the tests expect such a
    // screen to be kept once it was used.
    config: () => ({ confirmButtonVisible: true }),
  }),
  opens(controllerEvents.QueriesRequested, { screen: async () => Screen }),
  opens(controllerEvents.ClientInvoiceCreationRequested, {
    screen: async () => ClientLetter,
    // There is no recordId here, so an open letter is found by comparing its settings, the client
    // among them.
    config: ({ client }) => ({ client, confirmButtonVisible: true }),
  }),
  opens(controllerEvents.VehicleEditRequested, {
    screen: async () => Screen,
    // The title carries the id so that the tests can tell which vehicle is in front.
    config: ({ vehicleId }) => ({ title: `רכב ${vehicleId}`, recordId: vehicleId, confirmButtonVisible: true }),
  }),
  opens(controllerEvents.StudentSelectionRequested, { several: true, screen: async () => Screen }),
  opens(controllerEvents.AboutRequested, { before: () => undefined, screen: async () => Screen }),
];

let navigation: NavigationView;
let listening: number;
const request = (pickupPlaceId = 0) => new PickupPlaceEditionRequested({ pickupPlaceId });
const editor = () => navigation.activeView as PlaceEditor;
/**
 * Waits for the title and the lifted mask together: the title depends on recordId alone and
 * doesn't show that loading has ended.
 */
const edits = async (title = 'ערוך נקודת איסוף') => {
  await vi.waitFor(() => expect([editor().title, isMasked()]).toEqual([title, false]));
  return editor().get(TextField, 'name');
};

beforeEach(async () => {
  stored.clear();
  stored.set(1, new Place({ id: 1, name: 'תחנה' }));
  stored.set(2, new Place({ id: 2, name: 'בית ספר' }));
  // Clears the recorded calls but keeps the implementation, so saving still works in the next
  // test.
  save.mockClear();
  prepare.mockClear();
  // Counted before the router exists, so its listeners are among those that must be gone
  // afterwards.
  listening = eventCentral.size;
  navigation = create(NavigationView);
  document.body.append(navigation);
  await navigation.push(create(Screen, { title: 'יומן' }));
  // Needn't be kept: its listeners hold it until the navigation is destroyed.
  new Router(navigation, routes);
});
afterEach(() => {
  // Destroying the navigation ends the router's listening, so any surplus in the next line is a
  // leak.
  navigation.destroy();
  expect(eventCentral.size).toBe(listening);
});

test('an editor shows its record, stores it once for any number of taps, and closes before others hear of it', async () => {
  const heard: unknown[] = [];
  // Notes the screen in front at the moment of the event, which shows whether the editor had
  // already closed.
  const stop = eventCentral.listen(PickupPlaceEdited, (_sender, { pickupPlaceId }) =>
    heard.push([pickupPlaceId, navigation.activeView?.title]),
  );
  const answered = ask(null, request(1), PickupPlaceEdited);
  const name = await edits();
  expect(name.value).toBe('תחנה');
  // An empty name is refused by validate, so the first confirmation must not save.
  name.value = '';
  press('אישור');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('יש להכניס שם'));
  // The same label now belongs to the dialog's button, which closes the message and leaves the
  // editor open.
  press('אישור');
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  name.value = 'רכבת';
  // Held on to, as the active view changes once the editor closes.
  const view = editor();
  // All three come within one turn, before the delayed save can end.
  for (let taps = 0; taps < 3; taps++) view.emit('confirm');
  expect(await answered).toMatchObject({ pickupPlaceId: 1 });
  // Without this the count of listeners after the test would be one too high.
  stop();
  expect(heard).toEqual([[1, 'יומן']]);
  expect(save).toHaveBeenCalledOnce();
  expect(stored.get(1)?.name).toBe('רכבת');
});

test('a save that fails is told, and what was typed stays', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Only the next save fails; the mock then returns to its usual work.
  save.mockRejectedValueOnce(new Error('no such column: x'));
  eventCentral.fire(null, request());
  const name = await edits('צור נקודת איסוף');
  name.value = 'רכבת';
  press('אישור');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('הפעולה נכשלה, הנתונים לא נשמרו'));
  press('אישור');
  await vi.waitFor(() => expect(isMasked()).toBe(false));
  // The editor is still open with its text, and storage holds just the two places it began with.
  expect([editor().title, name.value, stored.size]).toEqual(['צור נקודת איסוף', 'רכבת', 2]);
});

test('what is entered for a record that has been deleted meanwhile is neither asked about nor taken for stored', async () => {
  eventCentral.fire(null, request(1));
  const name = await edits();
  name.value = 'רכבת';
  // Deleted after the editor has loaded it and before the confirmation, which is the case that
  // matters here.
  stored.delete(1);
  press('אישור');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('הרשומה כבר אינה קיימת'));
  press('אישור');
  await vi.waitFor(() => expect(isMasked()).toBe(false));
  // Neither mock was called: the check for the record comes before both.
  expect([editor().title, prepare.mock.calls, save.mock.calls]).toEqual(['ערוך נקודת איסוף', [], []]);
});

test('each requester hears its own answer, and none where the screen was left', async () => {
  const first = ask(null, request(1), PickupPlaceEdited);
  await edits();
  const below = editor();
  const second = ask(null, request(2), PickupPlaceEdited);
  await vi.waitFor(() => expect(editor()).not.toBe(below));
  await edits();
  // Edited elsewhere, the same record must not answer the first request, whose own screen is still
  // open.
  eventCentral.fire(null, new PickupPlaceEdited({ pickupPlaceId: 1 }));
  // The calendar and two editors: different records don't share a screen.
  expect(navigation.views).toHaveLength(3);
  press('אישור');
  expect(await second).toMatchObject({ pickupPlaceId: 2 });
  expect(editor()).toBe(below);
  press('חזור');
  // Going back destroys the screen without completing it, so the answer is undefined.
  expect(await first).toBeUndefined();
});

test('a request opens one screen for two taps; one that may hold work comes to the front, another is opened anew', async () => {
  const { EditSettingsRequested, AboutRequested } = controllerEvents;
  // Hides the imported ask within this test: it only fires and waits for no answer.
  const ask = (...events: BusEvent[]) => {
    for (const event of events) eventCentral.fire(null, event);
  };
  // The second settings request meets an opening under way and is dropped; the last one opens
  // nothing because its before answers undefined.
  ask(new EditSettingsRequested(), new EditSettingsRequested(), new AboutRequested());
  await vi.waitFor(() => expect(navigation.views).toHaveLength(2));
  const old = navigation.activeView!;
  ask(request(1));
  await edits();
  // The settings lie unused beneath the editor, so a new screen replaces them and the old one
  // leaves the document.
  ask(new EditSettingsRequested());
  await vi.waitFor(() => expect(old.isConnected).toBe(false));
  const settings = navigation.activeView!;
  // The click counts as use; from here on the screen must be raised and not replaced.
  settings.click();
  ask(request(1));
  await edits();
  ask(new EditSettingsRequested());
  await vi.waitFor(() => expect(navigation.activeView).toBe(settings));
  // The calendar, the place editor and the settings: raising a screen adds none.
  expect(navigation.views).toHaveLength(3);
  press('חזור');
  expect(editor().get(TextField, 'name').value).toBe('תחנה');
});

test('a screen that stores nothing is opened anew, used or not', async () => {
  const open = async () => {
    const below = navigation.activeView;
    eventCentral.fire(null, new controllerEvents.QueriesRequested());
    // Waits for a different view in front and not for a count, since a replacement leaves the
    // count at two.
    await vi.waitFor(() => expect(navigation.activeView).not.toBe(below));
    return navigation.activeView!;
  };
  const old = await open();
  // Even after a click this screen holds no work, as it has nothing to confirm.
  old.click();
  await open();
  expect([navigation.views.length, old.isConnected]).toEqual([2, false]);
});

test('a list to choose from closes with the screen that asked for it', async () => {
  const { StudentSelectionRequested } = controllerEvents;
  eventCentral.fire(null, new controllerEvents.QueriesRequested());
  await vi.waitFor(() => expect(navigation.views).toHaveLength(2));
  const asker = navigation.activeView as Screen;
  // Asked by the screen itself, so the router can trace the request back to it and tie the list to
  // its life.
  const chosen = asker.ask(new StudentSelectionRequested());
  await vi.waitFor(() => expect(navigation.views).toHaveLength(3));
  await asker.close();
  // From three views to one: the list went with its asker, and the request ended without a choice.
  expect([await chosen, navigation.views.length]).toEqual([false, 1]);
});

test('a screen is found by the record that it was asked for with, though that is loaded anew each time', async () => {
  const open = (clientId: number) =>
    eventCentral.fire(
      null,
      new controllerEvents.ClientInvoiceCreationRequested({ client: new Client({ id: clientId }) }),
    );
  open(1);
  await vi.waitFor(() => expect(navigation.views).toHaveLength(2));
  const first = navigation.activeView!;
  // Used, so that it is kept when the same client comes again.
  first.click();
  open(2);
  await vi.waitFor(() => expect(navigation.views).toHaveLength(3));
  // A new Client object with the id 1: comparing by identity would miss the open screen.
  open(1);
  await vi.waitFor(() => expect(navigation.activeView).toBe(first));
});

test('a record that is being edited is found again, and whoever asked hears how that ends', async () => {
  const { VehicleEditRequested, VehicleEdited } = controllerEvents;
  const edit = async (vehicleId: number) => {
    // Asked before the wait, so the answer is already awaited when the screen appears.
    const answer = ask(null, new VehicleEditRequested({ vehicleId }), VehicleEdited);
    await vi.waitFor(() => expect(navigation.activeView?.title).toBe(`רכב ${vehicleId}`));
    return answer;
  };
  void edit(1);
  await vi.waitFor(() => expect(navigation.views).toHaveLength(2));
  const first = navigation.activeView as Screen;
  first.click();
  void edit(2);
  await vi.waitFor(() => expect(navigation.views).toHaveLength(3));
  // Vehicle 1 lies beneath vehicle 2 and was used, so it is raised, and this second request waits
  // on the same screen.
  const answered = edit(1);
  await vi.waitFor(() => expect(navigation.activeView).toBe(first));
  expect(navigation.views).toHaveLength(3);
  first.complete(new VehicleEdited({ vehicleId: 1 }));
  expect(await answered).toMatchObject({ vehicleId: 1 });
  // The completed screen can't be found again, so the same vehicle gets a new one above vehicle 2.
  void edit(1);
  await vi.waitFor(() => expect(navigation.views).toHaveLength(3));
  expect(navigation.activeView).not.toBe(first);
});

test('a hundred screens leave nothing behind', async () => {
  // Listeners and page elements are both counted, as a screen could leave either behind.
  const before = [eventCentral.size, document.querySelectorAll('*').length];
  for (let count = 0; count < 100; count++) {
    eventCentral.fire(null, request(1));
    await vi.waitFor(() => expect(navigation.views).toHaveLength(2), { interval: 1 });
    const view = editor();
    // A listener owned by the view, which has to go when the view is destroyed.
    view.listen(PickupPlaceCreated, () => {});
    // Destroyed without waiting for the mask, so loading may still be going on.
    view.destroy();
    // Lets the work in progress end before the next round, so that no mask is left to be counted.
    await vi.waitFor(() => expect(isMasked()).toBe(false), { interval: 1 });
  }
  expect([eventCentral.size, document.querySelectorAll('*').length]).toEqual(before);
});
