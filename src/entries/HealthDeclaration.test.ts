/*
 * Signs a health declaration for two kinds of entries, which keep the signature in different
 * records, and checks that both store it. The entry is loaded first and completed in the database
 * afterwards, so the screen works with an outdated status that must not be written back. At the
 * end the stored entry is opened again for reading.
 */
import { expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aLesson, anEntry, aStudent, emptySchool } from '../../test/school';
import { arrives, openScreen, startScreens } from '../../test/screens';
import { entryKinds } from '../calendar/entryKinds';
import { controllerEvents } from '../core/events/controllerEvents';
import { OtherStudent } from '../model/OtherStudent';
import { Person } from '../model/Person';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { press } from '../platform/ui/testing';

const { CoronaSignatureRequested, ImageSignatureChanged, SignatureCreated } = controllerEvents;
const PNG = 'data:image/png;base64,iVBORw0KGgo=';

test.each(['lessons', 'testsOtherStudents'] as const)('the signature is stored with one of the %s', async (kind) => {
  const school = await emptySchool();
  const noa = await aStudent({ person: { idNum: 123 } });
  await aLesson({ fileId: noa.files.first()!.id, start: '2026-03-01 10:00', status: 1 });
  const other = new OtherStudent();
  // Name and number are those of the other student, so one expected text fits both kinds.
  other.person = new Person({ firstName: 'נועה', lastName: 'לוי', idNum: 123 });
  const internal = new TestOtherStudents();
  internal.otherStudent = await other.saveIncludingHasOneAssociations();
  internal.entry = anEntry({ start: '2026-03-01 10:00', status: 1 });
  await internal.saveIncludingHasOneAssociations();
  const navigation = await startScreens();
  // Listening starts before the screen opens, so the count at the end covers the whole signing.
  const heard = hear(ImageSignatureChanged);
  // Loaded before the update below, this entry still has status 1.
  const [entry] = await entryKinds[kind].load({});
  // Meanwhile the entry is completed elsewhere.
  await school.query('UPDATE entries SET status = 2');

  const screen = await openScreen(navigation, new CoronaSignatureRequested({ entry: entry! }));
  expect(screen.textContent).toContain('הצהרת התלמיד: 1/3/26 10:00');
  press('ערבית');
  // The name and number appear within the Arabic text, so switching the language has to fill them
  // in again.
  expect(screen.textContent).toContain('انا נועה לוי رقم هوية 123 اصرح انه');
  press('יצירת חתימה');
  // Answers in place of the signature screen, without any drawing.
  (await arrives(navigation, 'חתימת תלמיד')).complete(new SignatureCreated({ coronaSignature: PNG }));
  // This has to be seen before the screen closes, which it does by itself shortly after storing.
  await vi.waitFor(() => expect(screen.querySelector('img')!.src).toBe(PNG));
  const [stored] = await entryKinds[kind].load({});
  // A status of 1 here would mean that saving the signature had also written the outdated entry.
  expect(stored!.getStatus()).toBe(2);
  await vi.waitFor(() => expect(screen.isDestroyed).toBe(true));
  expect(heard).toHaveLength(1);

  const again = await openScreen(navigation, new CoronaSignatureRequested({ entry: stored!, readOnly: true }));
  expect(again.querySelector('img')!.src).toBe(PNG);
  expect(again.textContent).not.toContain('יצירת חתימה');
});
