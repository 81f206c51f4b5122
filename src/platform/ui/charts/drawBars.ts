/*
 * Draws the series with chartist into a given element and hands back the function that destroys
 * the chart. Labels and values are reversed alike, so that the first label ends up rightmost.
 */
import { barChart, getMultiValue, node } from 'chartist';
import type { ChartSeries } from './BarChart';

/** Answers what takes the bars away again. */
export function drawBars(place: HTMLElement, series: readonly ChartSeries[], isStacked: boolean): () => void {
  const labels = series[0]?.values.map(({ label }) => label) ?? [];
  // Counts the bars that need room across: two labels with two series give 4 side by side, but 2
  // when stacked.
  place.style.setProperty('--bars', String(labels.length * (isStacked ? 1 : series.length)));
  const data = {
    labels: labels.reverse(),
    series: series.map(({ values }) => values.map(({ value }) => value).reverse()),
  };
  const chart = barChart(place, data, {
    labels: 'svg',
    stackBars: isStacked,
    seriesBarDistance: 0,
    axisX: { showGrid: false, offset: 36 },
    axisY: { position: 'end', offset: 44, scaleMinSpace: 32, onlyInteger: true },
    chartPadding: { top: 12, right: 0, bottom: 4, left: 0 },
    on: {
      compose: (drawn) => {
        if (drawn.role === 'bar') {
          return drawn.append(node('title').text(String(getMultiValue(drawn.ctx.value, 'y'))));
        }
        if (drawn.role !== 'series') return drawn;
        const { seriesIndex: index } = drawn.ctx;
        // Shifts in bar widths around the label's middle: with two series the first gets 0.5, the
        // second -0.5, so the first stands to the right.
        const place = isStacked ? 0 : (series.length - 1) / 2 - index;
        return drawn.attr({
          stroke: series[index]?.color ?? 'var(--brand)',
          style: `translate: calc(${place} * var(--bar))`,
        });
      },
    },
  });
  return () => chart.destroy();
}
