import { Component, type ComponentEvents } from '../Component';
import { texts } from '../texts';
import { type ImageKind, type Size, saveImage, toImage } from './image';
import './SignaturePad.css';

/** A surface to sign on with a finger. The page doesn't scroll under it. */
export class SignaturePad extends Component {
  static override readonly tag: string = 'signature-pad';
  declare readonly events: ComponentEvents & { change: [pad: SignaturePad] };

  readonly #surface = (
    <canvas width={300} height={200} role="img" aria-label={texts.signature} />
  ) as HTMLCanvasElement;
  readonly #context = this.#surface.getContext('2d');
  #drawing = new Path2D();
  #isEmpty = true;

  set width(width: number) {
    this.#surface.width = width;
    this.#draw();
  }
  set height(height: number) {
    this.#surface.height = height;
    this.#draw();
  }

  get isEmpty(): boolean {
    return this.#isEmpty;
  }

  reset(): void {
    this.#drawing = new Path2D();
    this.#isEmpty = true;
    this.#draw();
    this.emit('change', this);
  }

  /** The drawing as a data URL; '' when nothing is drawn. Throws where the device can't make the image. */
  getSignatureAsImage(kind: ImageKind = 'PNG', size?: Size): string {
    return this.#isEmpty ? '' : toImage(this.#surface, kind, size);
  }

  /** Saves the drawing as a file. */
  download(kind: ImageKind = 'PNG', size?: Size): void {
    saveImage(toImage(this.#surface, kind, size), `signature.${kind.toLowerCase()}`);
  }

  #draw(): void {
    const context = this.#context;
    if (!context) return;
    context.clearRect(0, 0, this.#surface.width, this.#surface.height);
    context.lineWidth = 3;
    context.lineCap = 'round';
    context.lineJoin = 'round';
    context.stroke(this.#drawing);
  }

  #pointOf({ offsetX, offsetY }: PointerEvent): [x: number, y: number] {
    const { width, height, clientWidth, clientHeight } = this.#surface;
    return [(offsetX * width) / clientWidth, (offsetY * height) / clientHeight];
  }

  protected override build(): void {
    const surface = this.#surface;
    this.append(surface);
    surface.addEventListener('pointerdown', (event) => {
      if (!event.isPrimary) return;
      surface.setPointerCapture(event.pointerId);
      this.#drawing.moveTo(...this.#pointOf(event));
    });
    surface.addEventListener('pointermove', (event) => {
      if (!surface.hasPointerCapture(event.pointerId)) return;
      this.#drawing.lineTo(...this.#pointOf(event));
      this.#isEmpty = false;
      this.#draw();
    });
    surface.addEventListener('lostpointercapture', () => this.emit('change', this));
    // A device short of memory may drop what is drawn while the page is in the background.
    surface.addEventListener('contextrestored', () => this.#draw());
  }
}
