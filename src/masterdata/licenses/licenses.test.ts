/*
 * Walks through an edit of a licence category on the real screens: list, held row, editor, and
 * back to the list. It checks the order of the rows, that one field is enabled, and that the
 * stored record differs in that field alone.
 */
import { expect, test, vi } from 'vitest';
import { emptySchool } from '../../../test/school';
import { arrives, holdRow, openScreen, rowsOf, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { licensesManager } from '../../managers/LicensesManager';
import { Field } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

test('the days between two tests are the one thing that the school changes', async () => {
  await emptySchool();
  const navigation = await startScreens();
  const list = await openScreen(navigation, new controllerEvents.LicenseListScreenRequested());
  await vi.waitFor(() => expect(rowsOf(list)).not.toHaveLength(0));
  const names = [...list.querySelectorAll('h2')].map(({ textContent }) => textContent!);
  // toSorted without a comparator goes by character code, as the list's own comparison does.
  expect(names).toEqual(names.toSorted());

  const tractor = licensesManager.getLicenseByLicenseName('1')!;
  // Read before the edit, to compare every other value afterwards.
  const before = tractor.getData();
  const editor = await holdRow(navigation, 'טרקטור', 'ערוך דרגת רשיון');
  expect(editor.all(Field).filter(({ disabled }) => !disabled)).toHaveLength(1);
  // 400 lies above the spinner's maxValue of 100, so 100 is what the row and the record must show.
  fill('מרווח ימים בין טסט לטסט', 400);
  press('אישור');
  await arrives(navigation, 'דרגות רישיון');
  await vi.waitFor(() => expect(rowsOf(list)[0]).toContain('מרווח ימים בין טסט לטסט 100'));
  expect(licensesManager.getLicenseById(tractor.id)?.getData()).toEqual({ ...before, waitingDaysBetweenTests: 100 });
});
