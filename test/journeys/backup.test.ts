import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import type { ImportedTable } from '../../vendor/import.ts';
import { newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

/** The school of that code as the vendor's server holds it, all in one page. */
async function fetchSchool(code: string): Promise<Map<string, ImportedTable['rows']>> {
  const reply = await fetch(`${inject('address')}vendor/data/import?code=${code}&pageSize=10000000`);
  const { tables } = (await reply.json()) as { tables: ImportedTable[] };
  return new Map(tables.map(({ name, rows }) => [name, rows]));
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();

async function backUp(page: Page): Promise<void> {
  await button(page, 'תפריט').click();
  await page.getByText('כלי ניהול', { exact: true }).last().click();
  await button(page, 'גיבוי נתונים').click();
  await page.getByText('גיבוי הצליח').waitFor();
}

test('a school that was backed up comes back onto an empty phone, row by row', async () => {
  const first = await newTeacher();
  await openDemoSchool(first.page);
  await backUp(first.page);
  const reply = await fetch(`${inject('address')}vendor/received`);
  const received = (await reply.json()) as { query: { teacherIdNum?: string } }[];
  const code = received.findLast(({ query }) => query.teacherIdNum)!.query.teacherIdNum!;
  const before = await fetchSchool(code);
  await first.context.close();

  const { page, context } = await newTeacher();
  await page.goto('/');
  const question = page.getByRole('dialog', { name: 'ייבוא נתונים' });
  await question.getByRole('textbox').fill(code);
  await question.getByRole('button', { name: 'אישור' }).click();
  await button(page, 'יומי או שבועי').waitFor();
  await backUp(page);
  const after = await fetchSchool(code);
  expect(before.size).toBeGreaterThan(20);
  // The time of the backup is itself a setting, and the log goes on.
  for (const name of ['userSettings', 'log']) for (const school of [before, after]) school.delete(name);
  expect(after).toEqual(before);
  await context.close();
});
