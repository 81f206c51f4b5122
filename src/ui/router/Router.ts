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

const subjectOf = <F extends object>({ once }: AnyOpening<F>, request: F) =>
  typeof once === 'function' ? once(request) : undefined;

/** Turns requests into screens, as its table says. The screens close themselves. */
export class Router {
  readonly navigation: NavigationView;
  /** What is being opened: tapping again doesn't hasten it. */
  readonly #underWay = new Set<object>();
  #single: { opening: object; subject: unknown; screen: Screen }[] = [];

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
    const screen = (await this.show(opening, request)) ?? this.#findOpen(opening, request);
    return screen && completionOf(screen);
  }

  #findOpen<F extends object>(opening: AnyOpening<F>, request: F): Screen | undefined {
    const subject = subjectOf(opening, request);
    const found = this.#single.find((one) => one.opening === opening && one.subject === subject);
    // One that is sliding away is no longer open.
    return found && this.navigation.views.includes(found.screen) ? found.screen : undefined;
  }

  /** Opens a screen for a request and answers it; undefined where there is nothing to open. */
  show<F extends object, S extends Screen>(opening: ScreenOpening<F, S>, request: F): Promise<S | undefined>;
  show<F extends object>(opening: AnyOpening<F>, request: F): Promise<Screen | undefined>;
  async show<F extends object>(opening: AnyOpening<F>, request: F): Promise<Screen | undefined> {
    const known = this.#findOpen(opening, request);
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
        this.#single.push({ opening, subject: subjectOf(opening, request), screen });
        screen.on('destroy', () => {
          this.#single = this.#single.filter((one) => one.screen !== screen);
        });
      }
      void this.navigation.push(screen);
      return screen;
    } finally {
      this.#underWay.delete(opening);
    }
  }
}
