/*
 * A school is backed up from one phone and restored by its code on a second, which then backs it
 * up again; the server's copies from before and after must match table by table.
 */
import { expect, test } from 'vitest';
import { backUp, fetchSchool } from './backups.ts';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

test('a school that was backed up comes back onto an empty phone, row by row', async () => {
  const first = await newTeacher();
  await openDemoSchool(first.page);
  const code = await backUp(first.page);
  const before = await fetchSchool(code);
  await first.context.close();

  const { page, context } = await newTeacher();
  await page.goto('/');
  const question = page.getByRole('dialog', { name: 'ייבוא נתונים' });
  await enter(question.getByRole('textbox'), code);
  await question.getByRole('button', { name: 'אישור' }).click();
  await page.getByRole('button', { name: 'יומי או שבועי' }).waitFor();
  await backUp(page);
  const after = await fetchSchool(code);
  // Two empty schools would be equal as well, so the first copy must hold more than twenty tables.
  expect(before.size).toBeGreaterThan(20);
  // The time of the backup is itself a setting, and the log goes on.
  for (const name of ['userSettings', 'log']) for (const school of [before, after]) school.delete(name);
  expect(after).toEqual(before);
  await context.close();
});
