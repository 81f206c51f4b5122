/*
 * Offers two buttons, with and without VAT, and tells by `includeVat` which one is pressed.
 */
import { SegmentedButton } from '../../platform/ui/SegmentedButton';

/** Whether the sums of a report are with VAT. */
export class VatChoice extends SegmentedButton {
  static override readonly tag: string = 'vat-choice';

  get includeVat(): boolean {
    return this.pressed === 'included';
  }

  protected override build(children: Node[]): void {
    this.options = [
      { name: 'included', text: 'כולל מע"מ' },
      { name: 'nonIncluded', text: 'לא כולל מע"מ' },
    ];
    // Set at each build, so a button chosen before that is overwritten.
    this.pressed = 'nonIncluded';
    super.build(children);
  }
}
