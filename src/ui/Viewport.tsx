/*
 * Joins the side menu, the stack of screens and the back button to the application's events.
 * Choosing a menu entry closes the menu and, after the closing time, fires the entry's request on
 * eventCentral; the Router is given the navigation and the routes. Whether the menu is open is
 * kept only as the class `in` or `out` on the main element, which #moveMain alone changes. The
 * routes have to be set before initialize runs.
 */
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { EventClass } from '../core/events/event';
import { managerEvents } from '../core/events/managerEvents';
import { chooseLanguage, texts } from '../core/languages/languages';
import { database } from '../database/Database';
import { settingsManager } from '../managers/SettingsManager';
import { teachersManager } from '../managers/TeachersManager';
import { onBackButton } from '../platform/phone/backButton';
import { Button } from '../platform/ui/Button';
import { Component, type ComponentClass, create } from '../platform/ui/Component';
import { icon } from '../platform/ui/icons';
import { List } from '../platform/ui/lists/List';
import { NavigationView } from '../platform/ui/NavigationView';
import { closeTopOverlay } from '../platform/ui/Overlay';
import { type MenuEntry, menuEntries } from './menuEntries';
import { portalAddress } from './portal';
import { Router } from './router/Router';
import type { Route } from './router/route';
import { run } from './run';
import type { Screen } from './Screen';
import './Viewport.css';

/** How long the menu takes to close; what was chosen there opens after it. */
const CLOSING = 300;

/** The frame that every screen lives in: the stack of screens, and beneath it, at the edge, the side menu. */
export class Viewport extends Component {
  static override readonly tag: string = 'viewport';

  /** What comes of each request for a screen. */
  routes: readonly Route[] = [];
  /** Fetches the first screen, which always stays beneath the others. */
  home: (() => Promise<ComponentClass<Screen>>) | undefined;

  /**
   * Stands before `navigation`, and that before #main, because each is used in the next one's
   * initializer and fields are set in order of declaration.
   */
  readonly #menuButton = create(Button, {
    name: 'menuButton',
    icon: 'list',
    look: 'plain',
    ariaLabel: 'תפריט',
    onTap: () => this.#tapMenu(),
  });
  readonly navigation = create(NavigationView, {
    menu: [
      this.#menuButton,
      <a class="portal" href={portalAddress()} target="_blank" rel="noopener" aria-label="פורטל מורי הנהיגה">
        {icon('portal')}
      </a>,
    ],
  });
  readonly #menu = (<nav class="side-menu" aria-label="תפריט" inert />) as HTMLElement;
  /**
   * The class `in` has to be there from the start: classList.replace does nothing when the class
   * to be replaced is missing, and the menu could not open.
   */
  readonly #main = (<main class="main in">{this.navigation}</main>) as HTMLElement;
  #pending = 0;

  get isMenuOpen(): boolean {
    return this.#main.classList.contains('out');
  }

  #tapMenu(): void {
    this.toggleMenu();
    eventCentral.fire(this, new controllerEvents.MenuButtonTapped());
  }

  toggleMenu(): void {
    if (this.isMenuOpen) this.closeMenu();
    else this.#moveMain('out');
  }

  /**
   * Fires NavigationPaneHidden even when the menu is closed already, so callers that may run then
   * ask isMenuOpen first.
   */
  closeMenu(): void {
    this.#moveMain('in');
  }

  #moveMain(to: 'in' | 'out'): void {
    const isOut = to === 'out';
    this.#main.classList.replace(isOut ? 'in' : 'out', to);
    // Read before `inert` is set, because the browser takes the focus away from an element that
    // becomes inert.
    const isLeft = this.#menu.contains(document.activeElement);
    this.#menu.inert = !isOut;
    if (isOut) this.#menu.querySelector<HTMLElement>('[data-row]')?.focus({ preventScroll: true });
    else if (isLeft) this.#menuButton.focus({ preventScroll: true });
    this.#menuButton.querySelector('button')!.ariaExpanded = String(isOut);
    const { NavigationPaneShown, NavigationPaneHidden } = controllerEvents;
    eventCentral.fire(this, isOut ? new NavigationPaneShown() : new NavigationPaneHidden());
  }

  /**
   * The first choice wins: while its request waits for the 300 ms to pass, a second one is
   * dropped.
   */
  #choose({ request: Request }: MenuEntry): void {
    this.closeMenu();
    if (this.#pending) return;
    this.#pending = window.setTimeout(() => {
      // Cleared before the event is fired, so a listener that throws can't leave the menu deaf to
      // later choices.
      this.#pending = 0;
      eventCentral.fire(this, new Request());
    }, CLOSING);
  }

  /**
   * One press undoes one thing, the uppermost: an overlay, else the open menu, else a step in the
   * navigation.
   */
  #back(): void {
    if (closeTopOverlay()) return;
    if (this.isMenuOpen) this.closeMenu();
    else void this.navigation.goBack();
  }

  /** While the menu is open, a tap on what is left of the main area closes it and does nothing else. */
  #guardMain(event: MouseEvent): void {
    // The menu button lies inside the main area and is let through, or its tap would be swallowed
    // here and MenuButtonTapped not fired.
    if (!this.isMenuOpen || this.#menuButton.contains(event.target as Node)) return;
    event.stopPropagation();
    event.preventDefault();
    this.closeMenu();
  }

  #addBarButtons(): void {
    this.navigation.addButton({
      name: 'restart',
      icon: 'Restart',
      label: 'היום',
      tap: (screen) => (screen as Screen).emit('restartButtonTapped'),
    });
    this.navigation.addButton({
      name: 'calendar',
      icon: 'calendar',
      label: 'יומי או שבועי',
      tap: (screen) => (screen as Screen).emit('calendarButtonTapped'),
    });
    this.navigation.addButton({
      name: 'cash',
      icon: 'Shekel',
      label: 'קופה',
      tap: (screen) => (screen as Screen).emit('cashButtonTapped'),
      hold: (screen) => (screen as Screen).emit('cashButtonTapHold'),
    });
  }

  protected override build(): void {
    this.#addBarButtons();
    this.#fillMenu();
    this.append(this.#menu, this.#main);
  }

  protected override initialize(): void {
    new Router(this.navigation, this.routes);
    // Capturing, so it runs before the click handlers of what is inside the main area and can keep
    // the click from them.
    this.#main.addEventListener('click', (event) => this.#guardMain(event), { capture: true });
    this.addEventListener('keydown', ({ key }) => key === 'Escape' && this.isMenuOpen && this.closeMenu());
    this.whenDestroyed(onBackButton(() => this.#back()));
    // Without this, a choice made just before destruction would still fire its request. The arrow
    // reads the id at that time, not now.
    this.whenDestroyed(() => clearTimeout(this.#pending));
    this.whenDestroyed(
      eventCentral.listen(calendarEvents.FastLessonSchedulingRequested, () => this.isMenuOpen && this.closeMenu()),
    );
    for (const event of [controllerEvents.TeacherCreated, controllerEvents.TeacherEdited] as EventClass[]) {
      this.whenDestroyed(eventCentral.listen(event, () => this.#fillMenu()));
    }
    this.whenDestroyed(
      eventCentral.listen(managerEvents.UserSettingChanged, (_, { key }) => {
        if (key === 'language') void run(() => this.#changeLanguage(), { mask: false });
      }),
    );
  }

  /** Shows the home screen, or in its place the form that asks a new school for its first teacher. */
  async open(): Promise<void> {
    if (await database.loadNumberOfTeachers()) return this.#showHome();
    const { NewUser } = await import('./NewUser');
    const form = create(NewUser, {
      onUserCreated: () => {
        form.destroy();
        this.navigation.show();
        void run(() => this.#showHome());
      },
    });
    // The form stands in for the navigation until a user is created; onUserCreated then removes
    // it, shows the navigation and opens the home screen.
    this.navigation.hide();
    this.#main.prepend(form);
  }

  async #showHome(): Promise<void> {
    const Home = await this.home?.();
    // With no `home` set nothing is pushed. The push isn't awaited, so open() may resolve before
    // it has ended.
    if (Home) void this.navigation.push(create(Home));
  }

  async #changeLanguage(): Promise<void> {
    await chooseLanguage(settingsManager.getUserSetting('language'));
    this.#fillMenu();
  }

  #fillMenu(): void {
    // Refilling would otherwise leave a second list beside the old one; on the first fill there is
    // none to destroy.
    this.#menu.querySelector<List<MenuEntry>>('.list')?.destroy();
    const { menu } = texts();
    // With 0 or 1 active teachers the entries marked forSeveralTeachers are left out; from 2 on
    // they are shown.
    const hasSeveralTeachers = teachersManager.getNumberOfActiveTeachers() > 1;
    this.#menu.append(
      create(List<MenuEntry>, {
        records: menuEntries.filter(({ forSeveralTeachers }) => hasSeveralTeachers || !forSeveralTeachers),
        groupOf: ({ group }) => menu[group] ?? '',
        row: (entry) => [icon(entry.icon), menu[entry.title]],
        onItemtap: (entry) => this.#choose(entry),
      }),
    );
  }
}
