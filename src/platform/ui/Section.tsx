/*
 * Whether the body is hidden is the section's only record of being open. A tap on the title and a
 * change by code both go through the `open` setter, which hides or shows the body, tells screen
 * readers and then emits `toggle`.
 */
import { type Child, Component, type ComponentEvents, toNodes } from './Component';
import { icon } from './icons';
import './Section.css';

/** A part of a screen that a tap on its title closes and opens. */
export class Section extends Component {
  static override readonly tag: string = 'section';
  declare readonly events: ComponentEvents & { toggle: [open: boolean] };

  /**
   * Each element is placed inside a later one, so these fields must keep their order.
   */
  readonly #text = (<span />) as HTMLElement;
  readonly #button = (
    <button
      type="button"
      class="section-title"
      aria-expanded="true"
      onclick={() => {
        this.open = !this.open;
      }}
    >
      {icon('down')}
      {this.#text}
    </button>
  ) as HTMLElement;
  readonly #header = (<div class="section-header">{this.#button}</div>) as HTMLElement;
  readonly #body = (<div />) as HTMLElement;

  override get title(): string {
    return this.#text.textContent;
  }
  override set title(title: string) {
    this.#text.textContent = title;
  }

  get open(): boolean {
    return !this.#body.hidden;
  }
  set open(open: boolean) {
    // Setting the same state again emits nothing.
    if (open === this.open) return;
    this.#body.hidden = !open;
    this.#button.ariaExpanded = String(open);
    this.emit('toggle', open);
  }

  /** What stands beside the title. */
  set extra(content: Child) {
    // It stands outside the title's button, so tapping it doesn't fold the section. Setting it
    // again adds to what is there.
    this.#header.append(...toNodes(content));
  }

  protected override build(children: Node[]): void {
    this.#body.append(...children);
    this.append(this.#header, this.#body);
  }
}
