import type { Child } from './Component';
import { toNodes } from './Component';
import { Overlay } from './Overlay';
import './Panel.css';

/**
 * A floating panel with a title, a body that scrolls, and what is docked above and below it. It stands in the middle,
 * or beside a component: `panel.show(button)`. A tap outside closes it unless `closable` is false.
 */
export class Panel extends Overlay {
  static override readonly tag: string = 'panel';

  readonly #title = (<h2 class="panel-title" hidden />) as HTMLElement;
  readonly #top = (<div class="panel-top" />) as HTMLElement;
  readonly #bottom = (<div class="panel-bottom" />) as HTMLElement;
  protected readonly body = (<div class="panel-body" />) as HTMLElement;

  override get title(): string {
    return this.#title.textContent ?? '';
  }
  override set title(title: string) {
    if (!this.ariaLabel || this.ariaLabel === this.title) this.ariaLabel = title;
    this.#title.textContent = title;
    this.#title.hidden = !title;
  }
  set width(width: string) {
    this.box.style.inlineSize = width;
  }
  set height(height: string) {
    this.box.style.blockSize = height;
  }
  /** What stays above the body while it scrolls: a search field, a toolbar. */
  set top(content: Child) {
    this.#top.replaceChildren(...toNodes(content));
  }
  /** What stays below the body: buttons. */
  set bottom(content: Child) {
    this.#bottom.replaceChildren(...toNodes(content));
  }

  /** Without anything to focus, the keyboard scrolls the body itself. */
  override show(beside?: Element): void {
    if (!this.body.querySelector('button, input, textarea, a, [tabindex]')) this.body.tabIndex = 0;
    super.show(beside);
  }

  protected override build(children: Node[]): void {
    this.body.append(...children);
    super.build([this.#title, this.#top, this.body, this.#bottom]);
  }
}
