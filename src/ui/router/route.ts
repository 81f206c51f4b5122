import type { BusEvent, EventClass } from '../../core/events/event';
import type { ComponentClass, Config } from '../../platform/ui/Component';
import type { Completion } from '../ask';
import type { Screen } from '../Screen';
import type { Router } from './Router';

interface Opening<F extends object> {
  /**
   * Runs first: checks, or lets the user choose what the request lacks. Answers what the request carries then, or
   * undefined to open nothing.
   */
  before?: (request: F) => F | undefined | Promise<F | undefined>;
  /** Announced when the screen has gone, whichever way. */
  gone?: EventClass;
  /**
   * A further request finds the open screen, and brings it to the front: so the user returns to what was begun, and no
   * two editors store one record. A function tells by what the screens of different records are told apart.
   */
  once?: boolean | ((request: F) => unknown);
}

/** A screen that is still to come: all is said but where it is. */
interface PlannedOpening<F extends object> extends Opening<F> {
  screen?: undefined;
  config?: (request: F) => object;
}

export interface ScreenOpening<F extends object, S extends Screen> extends Opening<F> {
  /** Fetches the screen's class. Each screen comes in a file of its own, so the first one shows quickly. */
  screen: () => Promise<ComponentClass<S>>;
  /** What the screen is made with. */
  config?: (request: F) => Config<S>;
}

export type AnyOpening<F extends object> = PlannedOpening<F> | ScreenOpening<F, Screen>;

/** An opening that several requests share. */
export function opening<F extends object, S extends Screen>(shared: ScreenOpening<F, S>): ScreenOpening<F, S>;
export function opening<F extends object>(shared: PlannedOpening<F>): PlannedOpening<F>;
export function opening(shared: object): object {
  return shared;
}

/** What comes of one kind of request. */
export interface Route {
  event: EventClass;
  answer: (request: BusEvent, router: Router) => Promise<Completion>;
}

/** A request that opens a screen: `opens(Event, { screen: () => import('…').then((file) => file.TheScreen) })`. */
export function opens<F extends object, S extends Screen>(event: EventClass<F>, opening: ScreenOpening<F, S>): Route;
export function opens<F extends object>(event: EventClass<F>, opening?: PlannedOpening<F>): Route;
export function opens<F extends object>(event: EventClass<F>, opening: object = {}): Route {
  return answers(event, (request, router) => router.open(opening as AnyOpening<F>, request));
}

/** A request with a course of its own. */
export function answers<F extends object>(
  event: EventClass<F>,
  answer: (request: BusEvent & F, router: Router) => Promise<Completion>,
): Route {
  return { event, answer: (request, router) => answer(request as BusEvent & F, router) };
}
