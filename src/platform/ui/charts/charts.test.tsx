/*
 * Checks the chart's drawn geometry in a real layout: where bars lie, how tall they are and which
 * colour they take, plus the table beside them. One test covers series side by side, the other the
 * stacked form.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { create } from '../Component';
import { BarChart, StackedBarChart } from './BarChart';

afterEach(() => document.body.replaceChildren());

const series = (key: string, color: string, ...figures: number[]) => ({
  key,
  color,
  values: figures.map((value, index) => ({ label: ['ינואר', 'פברואר'][index]!, value })),
});
const tests = [series('נכשלו', '#CC0000', 1, 2), series('עברו', '#006600', 3, 0.5)];

/**
 * Listening after the append is still in time: drawing awaits an import before it tells of
 * `chartLoaded`. The rectangles come back by series, then by bar.
 */
async function drawn(chart: BarChart): Promise<DOMRect[][]> {
  document.body.append(chart);
  await new Promise<void>((resolve) => void chart.on('chartLoaded', resolve));
  return [...chart.querySelectorAll('.ct-series')].map((group) =>
    [...group.children].map((bar) => bar.getBoundingClientRect()),
  );
}

test('bars run from right to left, in the colours of their series, and the figures stand beside them', async () => {
  const chart = create(BarChart, { chartData: tests });
  const [failed, passed] = await drawn(chart);
  // Values are handed to the chart in reverse, so the last month comes first in each group.
  const [february, january] = failed!;
  expect(january!.x).toBeGreaterThan(february!.x);
  expect(february!.height).toBeCloseTo(january!.height * 2);
  expect(passed![1]!.x).not.toBe(january!.x);
  expect(chart.querySelector('.ct-bar title')?.textContent).toBe('2');
  expect(getComputedStyle(chart.querySelector('.ct-bar')!).stroke).toBe('rgb(204, 0, 0)');
  expect([...chart.querySelectorAll('tr')].map((row) => [...row.cells].map((cell) => cell.textContent))).toEqual([
    ['', 'נכשלו', 'עברו'],
    ['ינואר', '1', '3'],
    ['פברואר', '2', '0.5'],
  ]);

  // One series with one value must leave a single bar, which shows that the earlier four were
  // taken away.
  chart.chartData = [series('2026', '#000000', 5)];
  await vi.waitFor(() => expect(chart.querySelectorAll('.ct-bar')).toHaveLength(1));
});

test('several series can stand on one another', async () => {
  const [failed, passed] = await drawn(create(StackedBarChart, { chartData: tests }));
  expect(passed![1]!.x).toBe(failed![1]!.x);
  expect(passed![1]!.bottom).toBeCloseTo(failed![1]!.top);
});
