import { Component, type SegmentedButton } from '../../platform/ui';
import './ChoiceRow.css';

/** A few choices of which one holds, in a row of a form. */
export class ChoiceRow extends Component {
  static override readonly tag: string = 'choice-row';

  label = '';
  bar!: SegmentedButton;

  protected override build(): void {
    this.bar.ariaLabel ||= this.label;
    this.append(...(this.label ? [<span>{this.label}</span>] : []), this.bar);
  }
}
