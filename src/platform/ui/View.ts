import { Component, type ComponentEvents } from './Component';
import type { NavigationView } from './NavigationView';
import './View.css';

export interface ViewEvents extends ComponentEvents {
  /** The buttons of the bar, while this view is the active one. */
  confirm: [];
  addItem: [];
  trash: [];
  titlechanged: [title: string];
  navigationTitleTapped: [navigation: NavigationView];
  navigationTitleTapHold: [navigation: NavigationView];
  /** The bar's buttons are others now. */
  buttonschanged: [];
}

/**
 * A screen: what a `NavigationView` stacks. It says by its flags which buttons the bar shows for it, and hears of
 * their taps; title and flags may change at any time. `show` comes whenever it becomes the active one.
 */
export class View extends Component {
  static override readonly tag: string = 'view';
  declare readonly events: ViewEvents;

  #title = '';
  readonly #buttons = new Set<string>();

  override get title(): string {
    return this.#title;
  }
  override set title(title: string) {
    this.#title = title;
    this.emit('titlechanged', title);
  }

  /** The part of the bar's type size that the title takes, for long ones. */
  titleScale = 1;

  get confirmButtonVisible(): boolean {
    return this.isButtonVisible('confirm');
  }
  set confirmButtonVisible(visible: boolean) {
    this.setButtonVisible('confirm', visible);
  }
  get addButtonVisible(): boolean {
    return this.isButtonVisible('add');
  }
  set addButtonVisible(visible: boolean) {
    this.setButtonVisible('add', visible);
  }
  get trashButtonVisible(): boolean {
    return this.isButtonVisible('trash');
  }
  set trashButtonVisible(visible: boolean) {
    this.setButtonVisible('trash', visible);
  }

  /** Whether the user may go back from here. What closes by itself isn't asked. */
  mayLeave(): boolean | Promise<boolean> {
    return true;
  }

  isButtonVisible(name: string): boolean {
    return this.#buttons.has(name);
  }

  setButtonVisible(name: string, visible: boolean): void {
    if (visible === this.#buttons.has(name)) return;
    if (visible) this.#buttons.add(name);
    else this.#buttons.delete(name);
    this.emit('buttonschanged');
  }
}
