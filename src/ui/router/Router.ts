import { eventCentral } from '../../core/events/EventCentral';
import type { BusEvent } from '../../core/events/event';
import { Model } from '../../data/Model';
import { Component, type ComponentClass, create } from '../../platform/ui/Component';
import type { NavigationView } from '../../platform/ui/NavigationView';
import { answer, type Completion } from '../ask';
import { run } from '../run';
import type { Screen } from '../Screen';
import type { Opening, Route } from './route';

type Settings = Readonly<Record<string, unknown>>;

const completionOf = (screen: Screen) =>
  new Promise<Completion>((resolve) => {
    screen.on('complete', (event) => resolve({ event }));
    screen.on('destroy', () => resolve(undefined));
  });

/** Days and records are made anew for each request. */
const plain = (value: unknown) => {
  if (value instanceof Date) return value.getTime();
  return value instanceof Model ? `${value.getModelName()} ${value.id}` : value;
};
const areSame = (a: Settings, b: Settings) =>
  Object.keys({ ...a, ...b }).every((name) => plain(a[name]) === plain(b[name]));

/** Turns requests into screens, as its table says. The screens close themselves. */
export class Router {
  readonly navigation: NavigationView;
  /** What is being opened: tapping again doesn't hasten it. */
  readonly #underWay = new Set<object>();
  /** The screens that asked. */
  readonly #askers = new WeakMap<object, Screen>();
  /** What the open screens were asked for with, but for those that answer whoever asked. */
  readonly #settings = new WeakMap<Screen, Settings>();

  constructor(navigation: NavigationView, routes: readonly Route[]) {
    this.navigation = navigation;
    for (const route of routes) {
      navigation.whenDestroyed(
        eventCentral.listen(route.event, (sender, request) => this.#follow(route, request, sender)),
      );
    }
  }

  #follow(route: Route, request: BusEvent, sender: unknown): void {
    const asker = sender instanceof Component ? (sender.closest('.screen') as Screen | null) : null;
    if (asker) this.#askers.set(request, asker);
    const completion = new Promise<Completion>((resolve) => {
      const follow = async () => resolve(await route.answer(request, this));
      void run(follow, { mask: false }).then(() => resolve(undefined));
    });
    answer(request, completion);
  }

  /** Opens a screen for a request, or finds the open one, and answers how it ends. */
  async open<F extends object>(opening: Opening<F>, request: F): Promise<Completion> {
    const shown = await this.#show(opening, request);
    return shown && completionOf(shown.screen);
  }

  /** Opens a screen for a request and answers it; undefined where none had to be opened. */
  async show<F extends object>(opening: Opening<F>, request: F): Promise<Screen | undefined> {
    const shown = await this.#show(opening, request);
    return shown?.isNew ? shown.screen : undefined;
  }

  /**
   * The open screen that a request means: the one that edits the same record now, whatever it was opened for, so that no
   * two editors store one record. Without a record it is the one that was asked for in the same way.
   */
  #find(type: ComponentClass<Screen>, settings: Settings): Screen | undefined {
    return this.navigation.views.find((view): view is Screen => {
      const asked = this.#settings.get(view as Screen);
      if (!asked || view.constructor !== type) return false;
      const { recordId } = view as Screen;
      return settings.recordId || recordId ? settings.recordId === recordId : areSame(asked, settings);
    });
  }

  /** What is chosen there would reach nobody any more. */
  #closeWithAsker(screen: Screen, request: object): void {
    const stop = this.#askers.get(request)?.on('destroy', () => void screen.close());
    if (stop) screen.whenDestroyed(stop);
  }

  async #show<F extends object>(opening: Opening<F>, request: F) {
    if (this.#underWay.has(opening)) return undefined;
    this.#underWay.add(opening);
    try {
      const wanted = opening.before ? await opening.before(request) : request;
      if (!wanted) return undefined;
      const type = await opening.screen();
      const settings = (opening.config?.(wanted) ?? {}) as Settings;
      const found = opening.several ? undefined : this.#find(type, settings);
      if (found?.holdsWork) {
        this.navigation.raise(found);
        found.askedAgain(settings);
        return { screen: found, isNew: false };
      }
      const screen = create(type, settings);
      if (opening.several) this.#closeWithAsker(screen, request);
      else this.#settings.set(screen, settings);
      const { gone: Gone } = opening;
      if (Gone) screen.on('destroy', () => eventCentral.fire(screen, new Gone()));
      void this.navigation.push(screen);
      // It shows the school, and the day, as they were when it was opened.
      void found?.close();
      return { screen, isNew: true };
    } finally {
      this.#underWay.delete(opening);
    }
  }
}
