import type { Colors } from '../../managers/colors';
import type { CalendarColorRule } from '../../model/CalendarColorRule';
import type { StudentListColorRule } from '../../model/StudentListColorRule';
import { ColorPickerField, Component, create, FieldSet, SelectField } from '../../platform/ui';
import type { Option } from '../../platform/ui/pickers/options';
import { Screen } from '../../ui/Screen';
import { RuleLine } from './RuleLine';
import './ColorRules.css';

export type ColorRule = CalendarColorRule | StudentListColorRule;

/** Something that rules tell apart, with all that a rule may be for. */
export interface RuleChoice {
  name: 'vehicleId' | 'entryType' | 'status';
  label: string;
  options: readonly Option<string | number>[];
}

const isAll = (value: unknown) => value === '' || Number(value) === 0;

/** Colours by rules: those for everything else, a line for each rule, and a sample of what comes of them. */
export class ColorRules<R extends ColorRule = ColorRule> extends Component {
  static override readonly tag: string = 'color-rules';

  choices: readonly RuleChoice[] = [];
  /** What the colours for everything else are called. */
  heading = '';
  ruleClass!: new (
    data: Colors,
  ) => R;
  /** The colours that rules give to what the sample stands for. */
  findColors: ((rules: readonly R[], sample: R) => Colors | undefined) | undefined;

  /** All rules, those to be deleted too. */
  rules: R[] = [];

  readonly #lines = (<div />) as HTMLElement;
  readonly #sample = (<p class="color-sample">דוגמא</p>) as HTMLElement;
  readonly #test = create(FieldSet, { title: 'בדיקה' });

  get #standing(): R[] {
    return this.rules.filter(({ isDeleted }) => !isDeleted);
  }

  get #ticked(): RuleLine[] {
    return this.all(RuleLine).filter(({ isTicked }) => isTicked);
  }

  /** A rule for everything. */
  #makeRule(): R {
    return new this.ruleClass({ background: 'FFFFFF', font: '000000' });
  }

  /** The bar offers to delete the rules that are ticked, or else to add one. */
  showButtons(): void {
    const screen = this.up(Screen);
    if (!screen) return;
    screen.trashButtonVisible = this.#ticked.length > 0;
    screen.addButtonVisible = !screen.trashButtonVisible;
  }

  /** Adds a rule for the first combination that has none; nothing when all have. */
  addRule(): void {
    const combinations = this.choices.reduce<Record<string, unknown>[]>(
      (begun, { name, options }) => begun.flatMap((one) => options.map(({ value }) => ({ ...one, [name]: value }))),
      [{}],
    );
    const rules = this.#standing;
    const free = combinations.find(
      (one) => !rules.some((rule) => this.choices.every(({ name }) => rule.get(name) === one[name])),
    );
    if (!free) return;
    const rule = this.#makeRule();
    rule.setData(free);
    this.rules.push(rule);
    const line = this.#addLine(rule);
    this.#follow();
    line.scrollIntoView({ behavior: 'smooth', block: 'center' });
  }

  removeTicked(): void {
    for (const line of this.#ticked) {
      line.rule.isDeleted = 1;
      line.destroy();
    }
    this.rules = this.rules.filter(({ phantom, isDeleted }) => !(phantom && isDeleted));
    this.#follow();
    this.showButtons();
  }

  #addLine(rule: R): RuleLine {
    const line = create(RuleLine, {
      rule,
      choices: this.choices,
      onTick: () => this.showButtons(),
      onChange: () => this.#follow(),
    });
    this.#lines.append(line);
    return line;
  }

  /** The rules are others now. */
  #follow(): void {
    const rules = this.#standing;
    for (const line of this.all(RuleLine)) line.narrow(rules.filter((rule) => rule !== line.rule));
    this.#showSample();
  }

  #showSample(): void {
    const sample = this.#makeRule();
    for (const { name, value } of this.#test.all(SelectField)) sample.set(name, value);
    const { background, font } = this.findColors!(this.#standing, sample) ?? sample;
    Object.assign(this.#sample.style, { background: `#${background}`, color: `#${font}` });
  }

  /** The one rule for everything else; of several, the first is the one that counts. */
  #settleGeneral(): R {
    const [general = this.#makeRule(), ...others] = this.rules.filter((rule) =>
      this.choices.every(({ name }) => isAll(rule.get(name))),
    );
    for (const other of others) other.isDeleted = 1;
    if (!this.rules.includes(general)) this.rules.push(general);
    return general;
  }

  protected override build(): void {
    for (const rule of this.rules) {
      rule.background ||= 'FFFFFF';
      rule.font ||= '000000';
    }
    const general = this.#settleGeneral();
    const picker = (label: string, name: 'background' | 'font') => (
      <ColorPickerField
        label={label}
        value={general[name]}
        onChange={(_, color) => {
          general[name] = color;
          this.#showSample();
        }}
      />
    );
    this.append(
      <FieldSet title={this.heading}>
        {picker('רקע', 'background')}
        {picker('פונט', 'font')}
      </FieldSet>,
      this.#lines,
      this.#test,
    );
    this.#test.add([
      ...this.choices.map(({ name, label, options }) => (
        <SelectField
          name={name}
          label={label}
          options={options.filter(({ value }) => name === 'vehicleId' || !isAll(value))}
          onChange={() => this.#showSample()}
        />
      )),
      this.#sample,
    ]);
    for (const rule of this.#standing) if (rule !== general) this.#addLine(rule);
    this.#follow();
  }
}
