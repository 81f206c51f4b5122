/*
 * Tests the student panel and the candidacy list against a school made afresh before each test.
 * The answer on candidacy is mocked, so the tests settle how it is shown and not how it is
 * reached. Since lines come in as their loads finish, the expectations are retried until the
 * visible text fits.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { aLesson, anAgreement, aStudent, aTeacher, aVehicle, emptySchool } from '../../../test/school';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { addMonths, today, toSeconds } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import type { Panel } from '../../platform/ui/Panel';
import { IsStudentFileTestCandidate } from '../candidacy/IsStudentFileTestCandidate';
import { StudentInformationPanel } from './StudentInformationPanel';

/**
 * The answer for a student who meets the conditions; the second test turns two of them to false.
 */
const fulfilled = {
  isActive: true,
  age: true,
  waitingDays: true,
  hasTest: true,
  internalTest: true,
  expiredDate: true,
};

beforeEach(async () => {
  const db = await emptySchool();
  await db.executeQuery('DELETE FROM teachers');
  // The managers start after the teachers are deleted, so they begin without leftovers.
  for (const service of [settingsManager, teachersManager, vehiclesManager]) await service.init();
});

/** Shows a panel until the test has ended; its lines come one by one. */
function show(panel: Panel): () => string[] {
  // Registered before the panel is shown, so that it is also removed when an expectation fails.
  onTestFinished(() => panel.destroy());
  panel.show();
  const lines = () => [...panel.querySelectorAll('li')].filter((line) => line.checkVisibility());
  // The panel puts a no-break space after the colon; it becomes a plain one here so that expected
  // texts can be typed normally.
  return () => lines().map(({ textContent }) => textContent!.replaceAll('\u00a0', ' '));
}

test('tells who a student is, what is owed and what is missing', async () => {
  vi.spyOn(studentsManager, 'isStudentFileIdCandidateTest').mockResolvedValue(fulfilled);
  const { id: agreementId } = await anAgreement({ description: 'רגיל' });
  const { id: defaultTeacherId } = await aTeacher();
  const { id: defaultVehicleId } = await aVehicle();
  const inTenDays = today();
  inTenDays.setDate(inTenDays.getDate() + 10);
  const validFor = settingsManager.getUserSetting('eyeValidityInMonths');
  // The eye test is dated back by its validity from a day ten days ahead, so exactly ten days
  // should remain.
  const student = await aStudent({
    agreementId,
    person: { firstName: 'נועה', lastName: 'כהן', city: 'ערד', homePhone: '089951234', gender: 1 },
    file: {
      defaultTeacherId,
      defaultVehicleId,
      eyeDate: toSeconds(addMonths(inTenDays, -validFor)),
      theoryDate: toSeconds(today()),
      dmvDate: toSeconds(today()),
    },
  });
  // A lesson of 120.5 without a payment gives the balance of -120.50.
  await aLesson({ fileId: student.files.first()!.id, start: '2026-03-01 08:00', price: 120.5 });

  const lines = show(create(StudentInformationPanel, { studentId: student.id }));
  // Rows without a value, such as the count of tests, are hidden and so must be missing here.
  const expected = [
    'שם: נועה כהן',
    'כתובת: ערד',
    'יתרה: -120.50',
    'הסכם: רגיל',
    'מספר שיעורים: 1',
    expect.stringMatching(/^עיניים: \d+\/\d+\/\d+, נותרו 10 ימים$/),
    'רפואי: לא הוזן',
    'התלמידה מועמדת לטסט',
  ];
  await vi.waitFor(() => expect(lines()).toEqual(expected), { timeout: 5000 });
});

test('says what speaks against the driving test', async () => {
  const answer = { ...fulfilled, isActive: false, hasTest: false };
  vi.spyOn(studentsManager, 'isStudentFileIdCandidateTest').mockResolvedValue(answer);
  const panel = create(IsStudentFileTestCandidate, { studentFileId: 1 });
  const lines = show(panel);
  // One line for each of the six conditions, met or not; the verdict is looked up apart from them.
  await vi.waitFor(() => expect(lines()).toHaveLength(6));
  expect([...panel.querySelectorAll('.unmet')].map(({ textContent }) => textContent)).toEqual([
    'התלמיד אינו פעיל',
    'עבר טסט בהצלחה או שיש לו טסט בהזמנה',
  ]);
  expect(panel.querySelector('.test-verdict')?.textContent).toBe('התלמיד אינו רשאי לגשת לטסט');
});
