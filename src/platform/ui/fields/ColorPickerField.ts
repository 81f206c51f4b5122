import { isPhone } from '../../phone/device';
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
    this.control.style.background = color && `#${color}`;
  }

  protected override pick(): Promise<string | undefined> {
    const grid = create(ColorGrid, { selectedColor: this.value });
    const { label: ariaLabel } = this;
    return new Promise((resolve) => {
      let chosen: string | undefined;
      const onHide = () => resolve(chosen);
      if (isPhone()) {
        let tapped: string | undefined;
        const onConfirm = () => {
          chosen = tapped;
        };
        const sheet = create(BottomSheet, { ariaLabel, middle: ariaLabel, children: grid, onConfirm, onHide });
        grid.on('change', (color) => {
          tapped = color;
        });
        sheet.show();
      } else {
        const panel = create(Panel, { ariaLabel, width: '22em', height: '16em', children: grid, onHide });
        grid.on('change', (color) => {
          chosen = color;
          void panel.hide();
        });
        panel.show(this);
      }
      grid.selectedColor = this.value;
    });
  }

  protected override picked(color: string): void {
    super.picked(color);
    this.emit('select', this, color);
  }
}
