/*
 * Checks the loading rules that the database adds to a caller's configuration: which students
 * count as active, in which order agreements come, and which typed reference is offered next. Each
 * test builds its own empty school and fills it through the model's `save`, so none depends on
 * another.
 */
import { expect, test } from 'vitest';
import { anAgreement, aReceipt, aStudent, emptySchool } from '../../test/school';
import type { Receipt } from '../model/Receipt';
import { StudentFile } from '../model/StudentFile';
import { StudentFileAgreement } from '../model/StudentFileAgreement';

test('a student is active while one of the files is', async () => {
  const db = await emptySchool();
  // All three start without an active file; the files saved below make the difference between the
  // first two.
  const [active, left, gone] = [
    await aStudent({ person: { firstName: 'אבי' }, file: { active: 0 } }),
    await aStudent({ person: { firstName: 'בני' }, file: { active: 0 } }),
    await aStudent({ person: { firstName: 'גדי' }, student: { isDeleted: 1 } }),
  ];
  await new StudentFile({ studentId: active.id }).save();
  // A deleted file doesn't make its student active, so this one has to stay among the inactive.
  await new StudentFile({ studentId: left.id, isDeleted: 1 }).save();
  const ids = (students: Iterable<{ id: number }>) => [...students].map(({ id }) => id);
  expect(ids(await db.loadActiveStudentsByConfig())).toEqual([active.id]);
  expect(ids(await db.loadInactiveStudentsByConfig({ associations: { person: {} } }))).toEqual([left.id]);
  expect((await db.loadStudentByIdAndConfig(gone.id))?.id).toBeUndefined();

  // What the caller asks for holds too, and the configuration serves again.
  const config = { fields: { conditions: { id: { equals: left.id } } } };
  // The caller's condition narrows the built-in one instead of replacing it: this student exists
  // but is inactive, so nothing is found.
  expect(ids(await db.loadActiveStudentsByConfig(config))).toEqual([]);
  expect(ids(await db.loadInactiveStudentsByConfig(config))).toEqual([left.id]);
  // Loading must not write its own conditions into the caller's object, or the second call would
  // inherit those of the first.
  expect(config).toEqual({ fields: { conditions: { id: { equals: left.id } } } });
});

test('agreements come in the order that the user gave them, those of a file as they end', async () => {
  const db = await emptySchool();
  const first = await anAgreement({ description: 'ראשון', orderIndex: 0 });
  const agreements = await db.loadAgreementsByConfig({ fields: { order: { description: 'asc' } } });
  // The order by description that was asked for gives way to orderIndex.
  expect([...agreements].map(({ orderIndex }) => orderIndex)).toEqual([0, 1, 2, 3, 4]);
  expect(agreements.first()?.id).toBe(first.id);

  const file = (await aStudent()).files.first()!;
  await new StudentFileAgreement({ studentFileId: file.id, agreementId: 2, expirationDate: 100 }).save();
  const loaded = await db.loadStudentFileByIdAndConfig(file.id, { associations: { studentFileAgreement: {} } });
  // Agreement 2 was saved last but ends at 100, so it comes before agreement 1.
  expect([...loaded!.studentFileAgreements].map(({ agreementId }) => agreementId)).toEqual([2, 1]);

  // @ts-expect-error banks have no such field
  await expect(db.loadAllBanksByConfig({ fields: { conditions: { owner: { equals: 1 } } } })).rejects.toThrow(/owner/);
});

test('the last reference typed on a document is offered again, series by series', async () => {
  const db = await emptySchool();
  const studentId = (await aStudent()).id;
  const refer = async (manualNumber: string, { receipt }: { receipt?: Receipt | undefined }) => {
    receipt!.manualNumber = manualNumber;
    await receipt!.save();
  };
  expect(await db.loadLatestReceiptManualNumber()).toBe('');
  await refer('17', await aReceipt({ studentId, sum: 1, start: '2026-01-02' }));
  await refer('16', await aReceipt({ studentId, sum: 1, start: '2026-01-01' }));
  // The latest receipt has no reference and is passed over. The expected 17 is dated after 16
  // though saved before it, so the order of saving doesn't decide.
  await aReceipt({ studentId, sum: 1, start: '2026-01-03' });
  expect(await db.loadLatestReceiptManualNumber()).toBe('17');
  // References typed on receipts don't show up in the invoices' series.
  expect(await db.loadLatestInvoiceManualNumber(true)).toBe('');
});
