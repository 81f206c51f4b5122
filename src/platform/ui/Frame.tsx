import { Component, type ComponentEvents } from './Component';
import './Frame.css';

/** A page of another server within a screen. The page's security policy must admit its origin. */
export class Frame extends Component {
  static override readonly tag: string = 'frame';
  declare readonly events: ComponentEvents & { load: [] };
  readonly #frame = document.createElement('iframe');

  get address(): string {
    return this.#frame.src;
  }
  set address(address: string) {
    this.#frame.src = address;
  }

  /** What a screen reader calls it. */
  override get title(): string {
    return this.#frame.title;
  }
  override set title(title: string) {
    this.#frame.title = title;
  }

  protected override build(): void {
    const { length } = history;
    let pages = 0;
    // Each page that the other server goes on to, too.
    this.#frame.addEventListener('load', () => {
      pages++;
      this.emit('load');
    });
    this.append(this.#frame);
    this.whenDestroyed(() => {
      // Those pages stand in the browser's history, where a press of the back button would pass over them unheard. Who has
      // gone back among them has seen more pages than stand there, and is somewhere in between. While the frame is still
      // there, this would only lead back within it.
      const added = history.length - length;
      if (added > 0 && added >= pages - 1) setTimeout(() => history.go(-added));
    });
  }
}
