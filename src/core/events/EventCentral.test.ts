/*
 * Pins down the bus's contract: delivery by identifier and in order, a stable set of listeners
 * during one delivery, and errors for wrong registrations. It also checks what event classes do
 * when built, and that the identifiers of all five catalogues differ, since the bus tells events
 * apart by nothing else.
 */
import { expect, test, vi } from 'vitest';
import { controllerEvents } from './controllerEvents';
import { dataEvents } from './dataEvents';
import { EventCentral } from './EventCentral';
import { managerEvents } from './managerEvents';

const { VehicleCreated } = managerEvents;

test('listeners hear an event in order, with sender and tag, on their scope', () => {
  const bus = new EventCentral();
  const heard: unknown[] = [];
  // A `function`, not an arrow, so that `this` is the scope which the bus passes.
  const record = function (this: unknown, ...heardWith: unknown[]) {
    heard.push([this, ...heardWith]);
  };
  const [first, second, sender] = [{}, {}, {}];
  bus.listen(VehicleCreated, record, first, 'one');
  bus.listen(VehicleCreated, record, second);
  bus.listen(dataEvents.VehicleCreated, () => heard.push('the other event of this name'));
  const event = new VehicleCreated({ vehicleId: 3 });
  bus.fire(sender, event);
  expect(heard).toEqual([
    [first, sender, event, 'one'],
    [second, sender, event, undefined],
  ]);
});

test('who joins or leaves during a delivery counts from the next one', () => {
  const bus = new EventCentral();
  const heard: string[] = [];
  const late = () => heard.push('late');
  const once = () => {
    heard.push('once');
    // `fire` walks a copy of the list, so 'leaving' is still called although removed here, and
    // 'late' has to wait.
    bus.unlisten(VehicleCreated, once);
    bus.unlisten(VehicleCreated, leaving);
    bus.listen(VehicleCreated, late);
  };
  const leaving = () => heard.push('leaving');
  bus.listen(VehicleCreated, once);
  bus.listen(VehicleCreated, leaving);
  bus.fire(null, new VehicleCreated({ vehicleId: 3 }));
  expect(heard).toEqual(['once', 'leaving']);
  bus.fireByName(null, 'Tamrix.managers.event.VehicleCreated');
  expect(heard).toEqual(['once', 'leaving', 'late']);
});

test('misuse is an error and changes nothing', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const bus = new EventCentral();
  const callback = vi.fn();
  // Nobody has ever listened to this event, so there is no list yet and the call returns silently.
  bus.unlisten(VehicleCreated, callback);
  const unlisten = bus.listen(VehicleCreated, callback, undefined, 1);
  // The tag is no part of a registration's identity: the same callback and scope with another tag
  // is refused.
  expect(() => bus.listen(VehicleCreated, callback, undefined, 2)).toThrow();
  expect(() => bus.unlisten(VehicleCreated, callback, {})).toThrow();
  expect(() => bus.fireByName(null, 'Tamrix.managers.event.Unheard')).toThrow();
  expect(bus.size).toBe(1);
  unlisten();
  unlisten();
  expect(bus.size).toBe(0);
  // The emptied list stays in the map, so this throws where the first `unlisten` did not.
  expect(() => bus.unlisten(VehicleCreated, callback)).toThrow();
});

test('an event reads its defaults, and warns of a record sent along', () => {
  expect(new controllerEvents.ShowNotification()).toMatchObject({
    notificationType: 'warning',
    text: 'error',
    duration: 0,
    dismissable: false,
  });
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  new managerEvents.LessonCreated({ lessonId: 4 });
  expect(warn).not.toHaveBeenCalled();
  // The key alone sets off the warning, even with an undefined value.
  expect(new managerEvents.ChargeCreated({ chargeId: 4, charge: undefined })).toHaveProperty('chargeId', 4);
  expect(warn).toHaveBeenCalledOnce();
});

test('no two events share an identifier', async () => {
  const { calendarEvents } = await import('./calendarEvents');
  const { componentEvents } = await import('./componentEvents');
  const catalogues = [managerEvents, dataEvents, controllerEvents, calendarEvents, componentEvents];
  const ids = catalogues.flatMap((catalogue) => Object.values(catalogue).map(({ ID }) => ID));
  expect(new Set(ids).size).toBe(ids.length);
});
