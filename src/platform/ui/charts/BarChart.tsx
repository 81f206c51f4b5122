import { Component, type ComponentEvents } from '../Component';
import './BarChart.css';

export interface ChartSeries {
  /** Its name. */
  key: string | number;
  /** Every series has the same labels. */
  values: readonly { label: string; value: number }[];
  /** Such as "#006600". */
  color?: string;
}

const numbers = new Intl.NumberFormat('he', { maximumFractionDigits: 2 });

/**
 * Bars from right to left, those of several series side by side, and beside them a table of the same figures, which
 * also says what the colours mean.
 */
export class BarChart extends Component {
  static override readonly tag: string = 'bar-chart';
  declare readonly events: ComponentEvents & { chartLoaded: [] };
  protected readonly isStacked: boolean = false;

  #chartData: readonly ChartSeries[] = [];
  readonly #bars = (<div class="bar-chart-bars" aria-hidden="true" />) as HTMLElement;
  readonly #table = (<table class="bar-chart-table" />) as HTMLElement;
  #clear = () => {};

  get chartData(): readonly ChartSeries[] {
    return this.#chartData;
  }
  set chartData(series: readonly ChartSeries[]) {
    this.#chartData = series;
    if (this.isConnected) void this.#draw();
  }

  #fillTable(): void {
    const series = this.#chartData;
    const swatch = (color: string | undefined) => color && <i class="bar-chart-color" style={`background: ${color}`} />;
    this.#table.replaceChildren(
      <thead>
        <tr>
          <td />
          {series.map(({ key, color }) => (
            <th scope="col">
              {swatch(color)}
              {key}
            </th>
          ))}
        </tr>
      </thead>,
      <tbody>
        {series[0]?.values.map(({ label }, index) => (
          <tr>
            <th scope="row">{label}</th>
            {series.map(({ values }) => (
              <td>{numbers.format(values[index]?.value ?? 0)}</td>
            ))}
          </tr>
        ))}
      </tbody>,
    );
  }

  /** The bars follow the size of their place. */
  async #draw(): Promise<void> {
    this.#fillTable();
    const { drawBars } = await import('./drawBars');
    if (this.isDestroyed) return;
    this.#clear();
    this.#clear = drawBars(this.#bars, this.#chartData, this.isStacked);
    this.emit('chartLoaded');
  }

  protected override build(): void {
    this.role = 'figure';
    // So that keys can scroll a screen that holds nothing else.
    this.tabIndex = 0;
    this.append(this.#bars, this.#table);
    this.whenDestroyed(() => this.#clear());
    void this.#draw();
  }
}

/** The bars of several series on one another. */
export class StackedBarChart extends BarChart {
  static override readonly tag: string = 'stacked-bar-chart';
  protected override readonly isStacked = true;
}
