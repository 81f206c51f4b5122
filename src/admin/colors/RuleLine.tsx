/*
 * Shows one colour rule as a line with a tick box, a field for each choice and two colour pickers.
 * Edits go straight into the rule object, and the owner hears of them through the change event; it
 * then calls narrow on its lines, so that no two rules come to stand for the same combination.
 */
import { CheckboxField, ColorPickerField, Component, type ComponentEvents, SelectField } from '../../platform/ui';
import type { ColorRule, RuleChoice } from './ColorRules';
import './RuleLine.css';

/** A rule with what it is for and its two colours. */
export class RuleLine extends Component {
  static override readonly tag: string = 'rule-line';
  declare readonly events: ComponentEvents & {
    tick: [];
    /** The rule is for something else now, or has other colours. */
    change: [];
  };

  rule!: ColorRule;
  choices: readonly RuleChoice[] = [];

  get isTicked(): boolean {
    return this.get(CheckboxField).checked;
  }

  #set(name: string, value: unknown): void {
    // The rule is set first, because whoever hears the event reads the rules again.
    this.rule.set(name, value);
    this.emit('change');
  }

  /** Offers what would not make this rule the same as another one. */
  narrow(others: readonly ColorRule[]): void {
    for (const choice of this.choices) {
      // Rivals agree with this rule in every other choice. If this one is for vehicle 0 and status
      // 1, and another for vehicle 0 and status 3, status 3 is not offered here.
      const rivals = others.filter((other) =>
        this.choices.every(({ name }) => name === choice.name || other.get(name) === this.rule.get(name)),
      );
      const options = choice.options.filter(({ value }) => !rivals.some((rival) => rival.get(choice.name) === value));
      // A change reported from here would lead the owner back into narrow.
      this.get(SelectField, choice.name).setOptions(options, { silent: true });
    }
  }

  protected override build(): void {
    const { rule } = this;
    this.append(
      <CheckboxField ariaLabel="סמן למחיקה" onChange={() => this.emit('tick')} />,
      <div class="fields-abreast">
        {this.choices.map(({ name, label, options }) => (
          <SelectField
            name={name}
            label={label}
            options={options}
            value={rule.get(name) as string | number}
            onChange={(_, value) => this.#set(name, value)}
          />
        ))}
      </div>,
      <ColorPickerField label="רקע" value={rule.background} onChange={(_, color) => this.#set('background', color)} />,
      <ColorPickerField label="פונט" value={rule.font} onChange={(_, color) => this.#set('font', color)} />,
    );
  }
}
