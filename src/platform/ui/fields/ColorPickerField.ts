/*
 * Lets the user pick a colour from a grid, shown in a panel beside the field or, on a phone, in a
 * bottom sheet. `pick` resolves with the chosen digits, or with undefined where the panel was
 * closed without an answer.
 */
import { isPhone } from '../../phone/device';
import { askInPanel } from '../askInPanel';
import { BottomSheet } from '../BottomSheet';
import { create } from '../Component';
import { Panel } from '../Panel';
import { ColorGrid } from '../pickers/ColorGrid';
import type { FieldEvents } from './Field';
import { PickerField } from './PickerField';

/** A colour as six hexadecimal digits, or ''. `select` follows every choice, of the same colour too. */
export class ColorPickerField extends PickerField<string> {
  static override readonly tag: string = 'color-picker-field';
  declare readonly events: FieldEvents<string> & { select: [field: ColorPickerField, color: string] };
  protected override readonly empty = '';

  protected override textOf(color: string): string {
    return color;
  }
  protected override display(color: string): void {
    super.display(color);
    // An empty colour stays '' and so clears the background, instead of becoming a lone '#'.
    this.control.style.background = color && `#${color}`;
  }

  protected override pick(): Promise<string | undefined> {
    const grid = create(ColorGrid, { selectedColor: this.value });
    const { label: ariaLabel } = this;
    const makePanel = (answer: (color?: string) => void) => {
      if (!isPhone()) {
        // Here the first change in the grid is the answer and closes the panel.
        grid.on('change', answer);
        return create(Panel, { ariaLabel, width: '22em', height: '16em', children: grid });
      }
      // On the sheet a tap is only remembered until it is confirmed. Confirming without a tap
      // answers undefined, just as closing does.
      let tapped: string | undefined;
      grid.on('change', (color) => {
        tapped = color;
      });
      return create(BottomSheet, { ariaLabel, middle: ariaLabel, children: grid, onConfirm: () => answer(tapped) });
    };
    // The panel is made and shown before this call returns its promise, so the grid already has
    // its place when the colour is set again below.
    const picked = askInPanel(makePanel, isPhone() ? undefined : this);
    // Only a grid in sight scrolls to its colour.
    grid.selectedColor = this.value;
    return picked;
  }

  protected override picked(color: string): void {
    super.picked(color);
    this.emit('select', this, color);
  }
}
