import axe from 'axe-core';
import { afterEach, describe, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { NavigationView } from './NavigationView';
import { showcase } from './showcase';
import { TabPanel } from './TabPanel';

let shown: NavigationView;

afterEach(() => shown.destroy());

const settle = () => new Promise((resolve) => setTimeout(resolve, 400));

async function faults(): Promise<string[]> {
  const { violations } = await axe.run(document, { rules: { region: { enabled: false } } });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`),
  );
}

describe.each([
  { device: 'phone', width: 390, height: 844 },
  { device: 'tablet', width: 1024, height: 768 },
])('on a $device', ({ width, height }) => {
  test('every widget can be read, reached and heard', async () => {
    await page.viewport(width, height);
    shown = showcase();
    document.body.append(shown);
    await document.fonts.ready;
    await settle();
    const tabs = shown.get(TabPanel);
    for (const tab of tabs.tabs.filter(({ disabled }) => !disabled)) {
      tabs.activate(tab, { animated: false });
      await settle();
      expect(await faults()).toEqual([]);
    }
  });
});
