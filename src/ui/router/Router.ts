import { eventCentral } from '../../core/events/EventCentral';
import type { BusEvent } from '../../core/events/event';
import { type ComponentClass, type Config, create } from '../../platform/ui/Component';
import type { NavigationView } from '../../platform/ui/NavigationView';
import { answer, type Completion } from '../ask';
import { run } from '../run';
import type { Screen } from '../Screen';
import type { AnyOpening, Route, ScreenOpening } from './route';

const completionOf = (screen: Screen) =>
  new Promise<Completion>((resolve) => {
    screen.on('complete', (event) => resolve({ event }));
    screen.on('destroy', () => resolve(undefined));
  });

/** Turns requests into screens, as its table says. The screens close themselves. */
export class Router {
  readonly navigation: NavigationView;
  /** What is being opened: tapping again doesn't hasten it. */
  readonly #underWay = new Set<object>();
  readonly #single = new Map<object, Screen>();

  constructor(navigation: NavigationView, routes: readonly Route[]) {
    this.navigation = navigation;
    for (const route of routes) {
      navigation.whenDestroyed(eventCentral.listen(route.event, (_sender, request) => this.#follow(route, request)));
    }
  }

  #follow(route: Route, request: BusEvent): void {
    const completion = new Promise<Completion>((resolve) => {
      const follow = async () => resolve(await route.answer(request, this));
      void run(follow, { mask: false }).then(() => resolve(undefined));
    });
    answer(request, completion);
  }

  /** Opens a screen for a request and answers how it ends. */
  async open<F extends object>(opening: AnyOpening<F>, request: F): Promise<Completion> {
    const screen = await this.show(opening, request);
    return screen && completionOf(screen);
  }

  /** Opens a screen for a request and answers it; undefined where there is nothing to open. */
  show<F extends object, S extends Screen>(opening: ScreenOpening<F, S>, request: F): Promise<S | undefined>;
  show<F extends object>(opening: AnyOpening<F>, request: F): Promise<Screen | undefined>;
  async show<F extends object>(opening: AnyOpening<F>, request: F): Promise<Screen | undefined> {
    const known = this.#single.get(opening);
    if (known) this.navigation.raise(known);
    if (known || this.#underWay.has(opening)) return undefined;
    this.#underWay.add(opening);
    try {
      const wanted = opening.before ? await opening.before(request) : request;
      if (!wanted || !opening.screen) return undefined;
      const type: ComponentClass<Screen> = await opening.screen();
      const screen = create(type, opening.config?.(wanted) as Config<Screen>);
      const { gone: Gone } = opening;
      if (Gone) screen.on('destroy', () => eventCentral.fire(screen, new Gone()));
      if (opening.once) {
        this.#single.set(opening, screen);
        screen.on('destroy', () => this.#single.delete(opening));
      }
      void this.navigation.push(screen);
      return screen;
    } finally {
      this.#underWay.delete(opening);
    }
  }
}
