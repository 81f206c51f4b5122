/*
 * Runs axe, a checker of accessibility rules, over the showcase of widgets and over everything
 * that floats, at the size of a phone and of a tablet. The showcase is checked tab by tab in
 * Hebrew and in Arabic, the floating ones are opened one at a time. Every check waits for settle,
 * since an element that is half faded in could be judged by colours and sizes it doesn't keep.
 */
import axe from 'axe-core';
import { describe, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { ActionBar, chooseAction } from './ActionSheet';
import { create } from './Component';
import { mask, unmask } from './Mask';
import { alert, prompt } from './messageBox';
import type { Overlay } from './Overlay';
import { Panel } from './Panel';
import { ColorGrid } from './pickers/ColorGrid';
import { chooseDateTime } from './pickers/chooseDateTime';
import { chooseOption } from './pickers/chooseOption';
import { MenuSelectionPanel } from './pickers/MenuSelectionPanel';
import { SelectionPanel } from './pickers/SelectionPanel';
import { SlotPicker } from './pickers/SlotPicker';
import { showcase } from './showcase';
import { speakArabic } from './showcaseInArabic';
import { TabPanel } from './TabPanel';
import { seen } from './testing';

/** Waits until nothing moves any more, which takes longer on a busy machine; what turns for ever may go on. */
async function settle(): Promise<void> {
  // Gives animations time to start, as those not yet begun would be missing from the list below.
  await new Promise((resolve) => setTimeout(resolve, 400));
  // An endless animation never finishes, so waiting for it would hang the test.
  const moving = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity);
  // The promise of a cancelled animation rejects, which is no reason to fail here.
  await Promise.allSettled(moving.map(({ finished }) => finished));
}

/**
 * Answers one text for each faulty element, with the rule, the markup and the reason, so that a
 * failed comparison with an empty list shows what is wrong and where.
 */
async function faults(): Promise<string[]> {
  const { violations } = await axe.run(document, {
    rules: { region: { enabled: false }, 'target-size': { enabled: true } },
  });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`),
  );
}

const options = [
  { text: 'יונדאי', value: 1 },
  { text: 'טויוטה', value: 2 },
];
/**
 * Functions, so that nothing opens before its turn. Their answers are ignored.
 */
const floating: (() => unknown)[] = [
  () => alert('שגיאה', 'לא נשמר'),
  () => prompt('שם', '', { value: 'נועה' }),
  () => mask(),
  () => chooseOption(options, { title: 'רכב', selected: 1, searchable: true }),
  () => chooseDateTime({ selectedDateTime: new Date() }),
  () => chooseAction(options),
  () => create(ActionBar, { actions: [{ text: 'ערוך', icon: 'Pencil' }] }).show(),
  () => create(SelectionPanel, { ariaLabel: 'מסמך', items: [{ name: 'studentReceipt', text: 'קבלה' }] }).show(),
  () => create(MenuSelectionPanel, { title: 'דוחות', data: [{ text: 'בקרוב', value: '' }] }).show(),
  () => create(SlotPicker, { slots: ['חודש', 'שנה'].map((title) => ({ name: title, title, options })) }).show(),
  () => create(Panel, { title: 'צבע', children: create(ColorGrid) }).show(),
  () => create(Panel, { title: 'מקרא', height: '8em', children: 'טקסט ארוך לקריאה בלבד. '.repeat(60) }).show(),
];

// With two sizes and two languages the showcase is checked four times, and the floating widgets
// twice.
describe.each([
  { device: 'phone', width: 390, height: 844 },
  { device: 'tablet', width: 1024, height: 768 },
])('on a $device', ({ width, height }) => {
  test.each(['Hebrew', 'Arabic'])('every widget can be read, reached and heard in %s', async (language) => {
    await page.viewport(width, height);
    const shown = showcase();
    document.body.append(shown);
    // Text in a fallback font may have other measures, so the fonts must be there before sizes are
    // judged.
    await document.fonts.ready;
    await settle();
    const tabs = shown.get(TabPanel);
    for (const tab of tabs.tabs.filter(({ disabled }) => !disabled)) {
      tabs.activate(tab, { animated: false });
      if (language === 'Arabic') speakArabic(shown);
      await settle();
      expect(await faults()).toEqual([]);
    }
    shown.destroy();
  });

  test('so can everything that floats', async () => {
    await page.viewport(width, height);
    for (const open of floating) {
      // Not awaited: some of these answer with a promise that waits for a choice, and nobody makes
      // one here.
      open();
      await settle();
      // Without this, a widget that failed to open would pass, as there would be nothing of it to
      // find fault with.
      expect(seen('dialog')).toBeTruthy();
      expect(await faults()).toEqual([]);
      // Clears the mask and then every other overlay, whichever was opened, so that the next one
      // is checked alone.
      unmask();
      for (const overlay of document.querySelectorAll<Overlay>('.overlay')) overlay.destroy();
    }
  });
});
