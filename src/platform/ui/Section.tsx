import { type Child, Component, type ComponentEvents, toNodes } from './Component';
import { icon } from './icons';
import './Section.css';

/** A part of a screen that a tap on its title closes and opens. */
export class Section extends Component {
  static override readonly tag: string = 'section';
  declare readonly events: ComponentEvents & { toggle: [open: boolean] };

  readonly #title = (<span class="section-title" />) as HTMLElement;
  readonly #details = (
    <details open ontoggle={() => this.emit('toggle', this.open)}>
      <summary class="section-header">
        {icon('down')}
        {this.#title}
      </summary>
    </details>
  ) as HTMLDetailsElement;

  override get title(): string {
    return this.#title.textContent;
  }
  override set title(title: string) {
    this.#title.textContent = title;
  }

  get open(): boolean {
    return this.#details.open;
  }
  set open(open: boolean) {
    this.#details.open = open;
  }

  /** What else stands in the header; taps on its buttons are their own. */
  set extra(content: Child) {
    this.#title.after(...toNodes(content));
  }

  protected override build(children: Node[]): void {
    this.#details.append(...children);
    this.append(this.#details);
  }
}
