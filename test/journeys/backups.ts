import type { Page } from 'playwright-core';
import type { ImportedTable } from '../../vendor/import.ts';
import { getAddress } from './server.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();

/** Everything that the vendor's server has received so far. */
export async function fetchReceived<R>(): Promise<R[]> {
  return (await fetch(`${getAddress()}vendor/received`)).json() as Promise<R[]>;
}

/** Backs the school up, and answers the code that brings it back. */
export async function backUp(page: Page): Promise<string> {
  await button(page, 'תפריט').click();
  await page.getByText('כלי ניהול', { exact: true }).last().click();
  await button(page, 'גיבוי נתונים').click();
  await page.getByText('גיבוי הצליח').waitFor();
  const received = await fetchReceived<{ query: { teacherIdNum?: string } }>();
  return received.findLast(({ query }) => query.teacherIdNum)!.query.teacherIdNum!;
}

/** The school of that code as the vendor's server holds it, all in one page. */
export async function fetchSchool(code: string): Promise<Map<string, ImportedTable>> {
  const reply = await fetch(`${getAddress()}vendor/data/import?code=${code}&pageSize=10000000`);
  const { tables } = (await reply.json()) as { tables: ImportedTable[] };
  return new Map(tables.map((table) => [table.name, table]));
}
