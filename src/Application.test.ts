/*
 * Starts the application with the last service of startOrder made to fail, and checks that the
 * user is told, that start still answers true and that the first screen opens once.
 */
import { expect, test, vi } from 'vitest';
import { emptySchool } from '../test/school';
import { acknowledge } from '../test/screens';
import { Application } from './Application';
import { startOrder } from './managers/startOrder';

test('the user is told what a service could not load, the last one too, and the first screen opens', async () => {
  await emptySchool();
  for (const kind of ['error', 'info'] as const) vi.spyOn(console, kind).mockImplementation(() => {});
  vi.spyOn(startOrder.at(-1) as never as { prepare(): Promise<void> }, 'prepare').mockRejectedValue(
    new Error('no data'),
  );
  const showFirstScreen = vi.fn();
  const started = new Application(showFirstScreen).start();
  await vi.waitFor(() => expect(document.body.textContent).toContain('חלק מהנתונים לא נטענו'), { timeout: 15_000 });
  // The start waits for this message to be closed, so its promise cannot settle earlier.
  await acknowledge('חלק מהנתונים לא נטענו');
  expect(await started).toBe(true);
  expect(showFirstScreen).toHaveBeenCalledOnce();
});
