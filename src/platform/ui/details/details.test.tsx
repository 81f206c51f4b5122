/*
 * Follows the labels of a detail panel through their taps: asking for a value, waiting, showing it
 * and hiding it again. Both tests share one panel, so each sets its own record and fields and then
 * calls `refresh`, as assigning them draws nothing.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { create } from '../Component';
import { press } from '../testing';
import { NewIconDetailPanel } from './NewIconDetailPanel';

const panel = create(NewIconDetailPanel);
afterEach(() => panel.remove());

test('values are text, computed on demand, and never land on another detail', async () => {
  document.body.append(panel);
  const answers: ((value: number) => void)[] = [];
  const tapped = vi.fn();
  panel.on('labelTapped', tapped);
  panel.record = {
    price: -150,
    name: '<b>נועה</b>',
    // Found through the model field 'vehicle', which is turned into the name 'getVehicle'.
    getVehicle: () => '12-345-67',
    loadBalance: () => new Promise<number>((resolve) => answers.push(resolve)),
  };
  panel.fields = [
    { icon: 'Shekel', modelField: 'price' },
    { icon: 'Driver', modelField: 'name' },
    { icon: 'Car', modelField: 'vehicle' },
    { icon: 'scales', name: 'balance', tapFunc: 'loadBalance' },
  ];
  const texts = () => [...panel.children].map(({ textContent }) => textContent);
  panel.refresh();
  expect(texts()).toEqual(['150 -', '<b>נועה</b>', '12-345-67', '(הצג)']);

  press('(הצג)');
  // A tap while the answer is awaited does nothing, hence the single call.
  press('...');
  expect(answers).toHaveLength(1);
  // Rounded to two decimals this is -1234.5, shown with its minus behind.
  answers[0]!(-1234.504);
  await vi.waitFor(() => expect(texts().at(-1)).toBe('1234.5 -'));
  press('1234.5 -');
  expect(tapped).toHaveBeenCalledExactlyOnceWith(panel.fields[3]);

  // Drawing anew hides the value again, so the next tap asks a second time. That answer arrives
  // after its label was replaced and must not show up on the new one.
  panel.refresh();
  press('(הצג)');
  panel.fields = [{ modelField: 'vehicle' }];
  panel.refresh();
  answers[1]!(7);
  await Promise.resolve();
  expect(texts()).toEqual(['12-345-67']);
});

test('a computed value may be hidden again', async () => {
  document.body.append(panel);
  panel.record = { loadCount: async () => 3 };
  panel.fields = [{ tapFunc: 'loadCount', hideOnRetap: true }];
  panel.refresh();
  // The second round proves that a hidden value can be asked for again.
  for (let times = 0; times < 2; times++) {
    press('(הצג)');
    await vi.waitFor(() => press('3'));
    expect(panel.textContent).toBe('(הצג)');
  }
});
