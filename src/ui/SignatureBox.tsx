import { Button } from '../platform/ui/Button';
import { Component, type ComponentEvents, create } from '../platform/ui/Component';
import { onPress } from '../platform/ui/press';
import './SignatureBox.css';

/** Shows a signature. Where someone listens to `sign`, a button asks for a new one. */
export class SignatureBox extends Component {
  static override readonly tag: string = 'signature-box';
  declare readonly events: ComponentEvents & { sign: []; hold: [] };

  readonly #image = (<img alt="חתימה" hidden />) as HTMLImageElement;
  readonly #button = create(Button, { text: 'יצירת חתימה', onTap: () => this.emit('sign') });

  /** The image as a data address; '' for none. */
  set signature(image: string) {
    this.#image.hidden = !image.startsWith('data:image/');
    if (!this.#image.hidden) this.#image.src = image;
  }

  set disabled(disabled: boolean) {
    this.#button.disabled = disabled;
  }

  protected override build(children: Node[]): void {
    const frame = (<div class="signature-frame">{this.#image}</div>) as HTMLElement;
    if (this.hears('hold')) onPress(frame, { hold: () => this.emit('hold') });
    this.append(...children, frame);
    if (this.hears('sign')) this.append(this.#button);
  }
}
