/*
 * Draws the palette as buttons and keeps one colour as the chosen one. A click goes through the
 * selectedColor setter, which moves the mark, and then fires change; setting the property from
 * code moves the mark without an event.
 */
import { Component, type ComponentEvents } from '../Component';
import { texts } from '../texts';
import { palette } from './palette';
import './ColorGrid.css';

/** The palette as squares, one of which may be chosen. Colours are six hexadecimal digits. */
export class ColorGrid extends Component {
  static override readonly tag: string = 'color-grid';
  declare readonly events: ComponentEvents & { change: [color: string] };

  #selected = '';

  get selectedColor(): string {
    return this.#selected;
  }
  set selectedColor(color: string) {
    this.#selected = color;
    // Before build there are no cells and the colour is merely kept. Colours compare as strings,
    // so one outside the palette leaves every cell unpressed.
    for (const cell of this.querySelectorAll<HTMLElement>('[data-color]')) {
      const isSelected = cell.dataset.color === color;
      cell.ariaPressed = String(isSelected);
      if (isSelected) cell.scrollIntoView({ block: 'nearest' });
    }
  }

  protected override build(): void {
    this.append(
      ...palette.map((color) => (
        <button
          type="button"
          data-color={color}
          aria-label={`${texts.colour} ${color}`}
          style={`background: #${color}`}
          onclick={() => {
            this.selectedColor = color;
            this.emit('change', color);
          }}
        />
      )),
    );
    // Marks a colour that was set before the cells existed.
    this.selectedColor = this.#selected;
  }
}
