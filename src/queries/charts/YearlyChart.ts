/*
 * Draws the given series as one chart when built, so `series` and `isStacked` must be set before
 * that.
 */
import { BarChart, type ChartSeries, create, StackedBarChart } from '../../platform/ui';
import { Screen } from '../../ui/Screen';

/** A chart that fills the screen. */
export class YearlyChart extends Screen {
  static override readonly tag: string = 'yearly-chart';

  series: readonly ChartSeries[] = [];
  isStacked = false;

  protected override build(): void {
    this.append(create(this.isStacked ? StackedBarChart : BarChart, { chartData: this.series }));
  }
}
