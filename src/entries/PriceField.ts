/*
 * A number field that shows the shekel sign after its other children.
 */
import { NumberField } from '../platform/ui';
import './PriceField.css';

/** Shekels. */
export class PriceField extends NumberField {
  static override readonly tag: string = 'price-field';

  protected override build(children: Node[]): void {
    super.build([...children, document.createTextNode('₪')]);
  }
}
