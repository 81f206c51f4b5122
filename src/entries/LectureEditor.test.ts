/*
 * Drives the lecture editor in two situations: booking a lecture with a client who is created
 * along the way, and opening one that was already held and billed. Each test starts with an
 * emptied school and one teacher, works through buttons and fields, and then compares the stored
 * row. The first follows the refusals in the order in which they appear; the second checks what is
 * shown, what is locked and what is stored.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anEntry, aTeacher, at, emptySchool } from '../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../test/screens';
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { database } from '../database/Database';
import { Client } from '../model/Client';
import { Entry } from '../model/Entry';
import { Income } from '../model/Income';
import { IncomeInvoice } from '../model/IncomeInvoice';
import { Invoice } from '../model/Invoice';
import { Lecture } from '../model/Lecture';
import { Person } from '../model/Person';
import { findField, type NavigationView } from '../platform/ui';
import { fill, press } from '../platform/ui/testing';
import type { Screen } from '../ui/Screen';

const { STATUS_RESERVATION, STATUS_COMPLETE } = Entry;
/**
 * Close enough to midnight for the booked lecture to end on the next day.
 */
const START = '2026-03-01 23:30';

let navigation: NavigationView;

beforeEach(async () => {
  await emptySchool();
  await aTeacher();
  navigation = await startScreens();
});

/**
 * The rows are compared by position, so the order of the columns is part of the expectations.
 */
const stored = async () =>
  (
    await database.query(
      `SELECT subject, clientId, sum, status, start, finish, comment FROM lectures
       JOIN entries ON entries.rowid = entryId`,
    )
  ).rows;
const closes = (editor: Screen) => vi.waitFor(() => expect(editor.isDestroyed).toBe(true));

test('a lecture is booked for a client who is entered on the way', async () => {
  const editor = await openScreen(
    navigation,
    new calendarEvents.EntryCreationRequested({ entryType: 'lecture', entryDateAndTime: new Date(START) }),
  );
  press('ערוך לקוח');
  // Neither client nor subject is given yet. The missing client is refused first, and its field is
  // marked.
  press('אישור');
  await acknowledge('לא נבחר לקוח');
  expect(findField(editor, 'client')!.invalid).toBe(true);
  press('לקוח חדש...');
  await arrives(navigation, 'צור לקוח');
  fill('שם פרטי', 'עיריית חולון');
  press('אישור');
  await arrives(navigation, 'הרצאה');
  // The new client reaches the field some time after the editor is back, so confirming at once
  // could come too early.
  await vi.waitFor(() => expect(findField(editor, 'client')!.value).toContain('חולון'));
  press('אישור');
  // With a client chosen, the missing subject is the next refusal.
  await acknowledge('יש להזין נושא');
  fill('נושא', 'נהיגה בחורף');
  fill('סכום', 350);
  press('אישור');
  await closes(editor);
  // The client created on the way is the latest row, so it has the highest id.
  const clientId = await database.number('SELECT max(rowid) FROM clients');
  // No duration was entered, and the lecture gets 40 minutes: from 23:30 to 00:10 on 2 March.
  expect(await stored()).toEqual([
    ['נהיגה בחורף', clientId, 350, STATUS_RESERVATION, at(START), at('2026-03-02 00:10'), ''],
  ]);
});

test('a lecture that was held and billed shows its invoice; only teacher and comment can change', async () => {
  const client = new Client();
  client.person = new Person({ firstName: 'אורט' });
  await client.saveIncludingHasOneAssociations();
  const invoice = new Invoice({ sum: 500, manualNumber: '77' });
  // The invoice has a date other than the lecture's, so the details below show whose date is
  // displayed.
  invoice.entry = anEntry({ start: '2026-03-31' });
  await invoice.saveIncludingHasOneAssociations();
  const income = new Income({ clientId: client.id });
  income.entry = anEntry();
  await income.saveIncludingHasOneAssociations();
  // Lecture and invoice are linked through the income. Each record needs the ids of those before
  // it, which fixes the order of saving.
  await new IncomeInvoice({ incomeId: income.id, invoiceId: invoice.id }).save();
  const lecture = new Lecture({ clientId: client.id, incomeId: income.id, subject: 'בטיחות', sum: 500 });
  lecture.entry = anEntry({ start: START });
  await lecture.saveIncludingHasOneAssociations();

  const editor = await openScreen(
    navigation,
    new controllerEvents.EntryEditRequested({ modelName: 'Lecture', entryId: lecture.id }),
  );
  const details = [...editor.querySelectorAll<HTMLElement>('.field-set')].find(({ title }) =>
    title.includes('חשבונית'),
  );
  // Buttons carry their value as text and inputs in `value`; taking whichever is filled reads both
  // kinds alike.
  expect(
    [...details!.querySelectorAll<HTMLInputElement>('input, .field-button')].map((one) => one.textContent || one.value),
  ).toEqual(['31/03/26', '1', '77']);
  const locked = [...editor.querySelectorAll('button:disabled, input:disabled')].length;
  // A lower bound, so the test doesn't depend on the exact number of locked buttons and inputs.
  expect(locked).toBeGreaterThan(8);
  fill('הערה', 'היה מוצלח');
  press('אישור');
  await closes(editor);
  // Apart from the comment the row is as it was saved: confirming changes neither sum, status nor
  // times.
  expect(await stored()).toEqual([['בטיחות', client.id, 500, STATUS_COMPLETE, at(START), at(START), 'היה מוצלח']]);
});
