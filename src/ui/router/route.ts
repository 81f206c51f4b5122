import type { BusEvent, EventClass } from '../../core/events/event';
import type { ComponentClass, Config } from '../../platform/ui/Component';
import type { Completion } from '../ask';
import type { Screen } from '../Screen';
import type { Router } from './Router';

/** How a request becomes a screen. One that holds work already, for the same record or the same wish, comes to the front. */
export interface Opening<F extends object> {
  /** Fetches the screen's class, each from a file of its own, so the first screen shows quickly. */
  screen: () => Promise<ComponentClass<Screen>>;
  /** What the screen is made with; `recordId` says which record it edits. */
  config?: (request: F) => object;
  /**
   * Runs first: checks, or lets the user choose what the request lacks. Answers what the request carries then, or
   * undefined to open nothing.
   */
  before?: (request: F) => F | undefined | Promise<F | undefined>;
  /** Announced when the screen has gone, whichever way. */
  gone?: EventClass;
  /** For what answers whoever asked, such as a list to choose from: each request gets a screen of its own. */
  several?: true;
}

type Exactly<Given, Wanted> = Given & { [K in Exclude<keyof Given, keyof Wanted>]: never };

/** The same with the screen's own type: `config` may say only what the screen has. */
interface TypedOpening<F extends object, S extends Screen, C extends Config<S>> extends Opening<F> {
  screen: () => Promise<ComponentClass<S>>;
  config?: (request: F) => Exactly<C, Config<S>>;
}

/** An opening that several requests share, or that stands in a table. */
export function opening<F extends object, S extends Screen, C extends Config<S>>(
  given: TypedOpening<F, S, C>,
): Opening<F> {
  return given;
}

/** What comes of one kind of request. */
export interface Route {
  event: EventClass;
  answer: (request: BusEvent, router: Router) => Promise<Completion>;
}

/** A request that opens a screen: `opens(Event, { screen: () => import('…').then((file) => file.TheScreen) })`. */
export function opens<F extends object, S extends Screen, C extends Config<S>>(
  event: EventClass<F>,
  opening: TypedOpening<F, S, C>,
): Route {
  return answers(event, (request, router) => router.open(opening, request));
}

/** A request with a course of its own. */
export function answers<F extends object>(
  event: EventClass<F>,
  answer: (request: BusEvent & F, router: Router) => Promise<Completion>,
): Route {
  return { event, answer: (request, router) => answer(request as BusEvent & F, router) };
}
