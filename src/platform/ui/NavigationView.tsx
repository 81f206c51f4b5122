import { isSameDay, today } from '../DateUtils';
import { animate } from './animate';
import { Button } from './Button';
import { type Child, Component, type ComponentEvents, create, toNodes } from './Component';
import { onPress } from './press';
import { texts } from './texts';
import type { View } from './View';
import './NavigationView.css';

/** A button of the bar that each view has or hasn't. A tap becomes an event of the active view. */
export interface BarButton {
  name: string;
  icon: string;
  label: string;
  tap: (view: View) => void;
  hold?: (view: View) => void;
}

const SLIDE = 300;

/** Finds views that the stack holds by their class. */
type ViewClass<T extends View> = abstract new () => T;

/**
 * A stack of views under one bar, which shows the title and the buttons of the view on top. Popped views are
 * destroyed when they have slid away.
 */
export class NavigationView extends Component {
  static override readonly tag: string = 'navigation-view';
  declare readonly events: ComponentEvents & { push: [view: View]; pop: [view: View] };

  readonly #views: View[] = [];
  /** Where the keyboard was last in each view. */
  readonly #places = new WeakMap<View, HTMLElement>();
  readonly #title = (<span />) as HTMLElement;
  readonly #heading = (<h1 class="navigation-title">{this.#title}</h1>) as HTMLElement;
  readonly #back = create(Button, {
    class: 'repeats',
    look: 'plain',
    icon: 'back',
    ariaLabel: texts.back,
    hidden: true,
    onTap: () => void this.goBack(),
  });
  readonly #start = (<div class="navigation-start">{this.#back}</div>) as HTMLElement;
  readonly #end = (<div class="navigation-end" />) as HTMLElement;
  readonly #stack = (<div class="navigation-stack" />) as HTMLElement;
  readonly #buttons = new Map<string, Button>();

  /** What always stands at the bar's start, beside the back button. */
  set menu(content: Child) {
    this.#start.append(...toNodes(content));
  }

  /** Adds a button that the views' flags govern. */
  addButton({ name, icon, label, tap, hold }: BarButton): Button {
    const forActive = (act: (view: View) => void) => () => {
      if (this.activeView) act(this.activeView);
    };
    const button = create(Button, {
      name: `${name}Button`,
      icon,
      ariaLabel: label,
      look: 'plain',
      hidden: true,
      onTap: forActive(tap),
      onHold: hold && forActive(hold),
    });
    this.#buttons.set(name, button);
    this.#end.append(button);
    this.refreshBar();
    return button;
  }

  /** The views from the first to the one on top. */
  get views(): readonly View[] {
    return this.#views;
  }

  get activeView(): View | undefined {
    return this.#views.at(-1);
  }

  find<T extends View>(type: ViewClass<T>): T | undefined {
    return this.#views.find((view): view is T => view instanceof type);
  }

  /** Shows a view above all others; resolves when it has arrived. */
  async push(view: View): Promise<void> {
    const below = this.activeView;
    this.#views.push(view);
    view.on('titlechanged', () => this.refreshBar());
    view.on('buttonschanged', () => this.refreshBar());
    view.on('destroy', () => this.#forget(view));
    view.addEventListener('focusin', ({ target }) => this.#places.set(view, target as HTMLElement));
    view.hidden = true;
    this.#stack.append(view);
    view.show();
    if (below) below.inert = true;
    takeFocus(view);
    this.refreshBar();
    this.emit('push', view);
    if (!below) return;
    await animate(view, [{ transform: `translateX(${this.#aside}%)` }, {}], SLIDE);
    if (this.activeView !== below) below.hide();
  }

  /** Takes views off the top; the first one always stays. Resolves when they have slid away and are destroyed. */
  async pop(count = 1): Promise<void> {
    const popped = this.#views.splice(Math.max(1, this.#views.length - count));
    const top = popped.pop();
    if (!top) return;
    this.#reveal();
    this.emit('pop', top);
    for (const view of popped.reverse()) view.destroy();
    top.inert = true;
    await animate(top, [{}, { transform: `translateX(${this.#aside}%)` }], SLIDE);
    top.destroy();
  }

  /** The user goes back over so many views, as far as these let them. */
  async goBack(count = 1): Promise<void> {
    let left = 0;
    for (const view of this.#views.slice(1).slice(-count).reverse()) {
      const mayLeave = view.mayLeave();
      if (mayLeave !== true && !(await mayLeave)) break;
      left++;
    }
    await this.pop(left);
  }

  /** Brings a view that stands beneath others to the top; they stay below it. */
  raise(view: View): void {
    const { activeView: top } = this;
    const index = this.#views.indexOf(view);
    if (!top || view === top || index < 0) return;
    this.#views.push(...this.#views.splice(index, 1));
    this.#stack.append(view);
    top.inert = true;
    top.hide();
    this.#reveal();
  }

  /** Closes this very view, wherever it stands; one beneath another goes unseen. */
  async close(view: View): Promise<void> {
    if (view === this.activeView) await this.pop();
    else if (this.#views.indexOf(view) > 0) view.destroy();
  }

  #forget(view: View): void {
    const index = this.#views.indexOf(view);
    if (index < 0 || this.isDestroyed) return;
    const wasActive = view === this.activeView;
    this.#views.splice(index, 1);
    if (wasActive) this.#reveal();
    this.refreshBar();
  }

  #reveal(): void {
    const { activeView: view } = this;
    if (view) {
      view.inert = false;
      view.show();
      takeFocus(view, this.#places.get(view));
    }
    this.refreshBar();
  }

  /** New views come from where the reader reads on to. */
  get #aside(): number {
    return getComputedStyle(this).direction === 'rtl' ? -100 : 100;
  }

  /** Shows title and buttons as the active view wants them now. */
  refreshBar(): void {
    const { activeView: view } = this;
    const isLate = !this.#title.textContent && view?.title;
    this.#title.textContent = view?.title ?? '';
    if (isLate) void animate(this.#title, [{ opacity: 0 }, {}]);
    this.#title.style.fontSize = `${view?.titleScale ?? 1}em`;
    const isButton = view?.hears('navigationTitleTapped');
    this.#title.role = isButton ? 'button' : null;
    this.#title.tabIndex = isButton ? 0 : -1;
    this.#back.hidden = this.#views.length < 2;
    for (const [name, button] of this.#buttons) button.hidden = !view?.isButtonVisible(name);
  }

  protected override build(): void {
    this.append(
      <header class="navigation-bar">
        {this.#start}
        <div class="navigation-middle">{this.#heading}</div>
        {this.#end}
      </header>,
      this.#stack,
    );
    this.addButton({ name: 'trash', icon: 'trash', label: texts.delete, tap: (view) => view.emit('trash') });
    const add = this.addButton({ name: 'add', icon: 'add', label: texts.add, tap: (view) => view.emit('addItem') });
    add.classList.add('once');
    this.addButton({ name: 'confirm', icon: 'checkmark', label: texts.ok, tap: (view) => view.emit('confirm') });
    onPress(this.#heading, {
      tap: () => this.activeView?.emit('navigationTitleTapped', this),
      hold: () => this.activeView?.emit('navigationTitleTapHold', this),
    });
    this.#title.addEventListener('keydown', ({ key }) => key === 'Enter' && this.#title.click());
    this.#followDays();
  }

  /**
   * Whoever takes up the phone on another day comes back to the view that was left on top. A question that stands above it
   * is still about what was shown then, so it is answered first.
   */
  #followDays(): void {
    let day = today();
    const follow = () => {
      if (document.hidden || isSameDay(day, today())) return;
      const question = document.querySelector('dialog:modal');
      if (question) {
        question.addEventListener('close', follow, { once: true });
        return;
      }
      day = today();
      this.activeView?.emit('show');
    };
    document.addEventListener('visibilitychange', follow);
    this.whenDestroyed(() => document.removeEventListener('visibilitychange', follow));
  }
}

/**
 * Keyboard and screen reader go on in the view that is seen, unless it has put them somewhere itself. Under a mask they
 * can't; when it has gone, the browser would send them back to where they came from.
 */
function takeFocus(view: View, place: HTMLElement = view): void {
  const isHere = () => view.contains(document.activeElement);
  view.tabIndex = -1;
  if (isHere()) return;
  // An input would bring up the phone's own keyboard.
  if (!place.matches('input, textarea')) place.focus({ preventScroll: true });
  if (!isHere()) view.focus({ preventScroll: true });
  if (isHere()) return;
  document.querySelector('dialog:modal')?.addEventListener('close', () => takeFocus(view, place), { once: true });
}
