import { beforeEach, expect, test, vi } from 'vitest';
import { aLesson, aStudent, aTeacher, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import type { Student } from '../../model/Student';
import { TeacherSignature } from '../../model/TeacherSignature';
import { Test } from '../../model/Test';
import * as handOff from '../../platform/phone/handOff';
import { EmailField, type NavigationView, RadioField, TabPanel } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';

// With spy, the module keeps its real functions and only records the calls; the test of the links
// replaces the one that would write a message.
vi.mock(import('../../platform/phone/handOff'), { spy: true });

const SIGNATURE = 'data:image/png;base64,iVBORw0KGgo=';

let vendor: ReturnType<typeof useOwnVendor>;
let navigation: NavigationView;
let student: Student;

beforeEach(async () => {
  await emptySchool();
  vendor = useOwnVendor();
  const teacher = await aTeacher();
  await new TeacherSignature({ teacherId: teacher.id, signature: SIGNATURE }).save();
  const vehicle = await aVehicle();
  // The first name contains a tag on purpose, to show whether names are escaped. The email address
  // is left out so that sending is refused at first.
  student = await aStudent({
    person: { firstName: 'נועה <b>', gender: 1, cellPhone: '0501234567', idNum: 123456782 },
    file: { defaultTeacherId: teacher.id, defaultVehicleId: vehicle.id, dmvDate: at('2026-02-01') },
  });
  navigation = await startScreens();
});

/**
 * Takes the latest request for a report and ignores other traffic; the result is undefined if
 * there was none.
 */
const sent = async () => (await vendor.received()).filter(({ path }) => path.startsWith('reports/')).at(-1)?.body;
const edit = async () => {
  const editor = await openScreen(navigation, new controllerEvents.StudentEditRequested({ studentId: student.id }));
  // The buttons for letters and links are on this tab.
  editor.get(TabPanel).activate('others');
  return editor;
};
const opens = (text: string) => vi.waitFor(() => expect(seen('dialog')?.textContent).toContain(text));

test('the leaving letter counts failed tests, and a name in it is text', async () => {
  const fileId = student.files.first()!.id;
  // 100 minutes make the 2.5 lessons of 40 minutes that the letter states.
  await aLesson({ fileId, start: '2026-03-01 09:00', minutes: 100 });
  // Two failures and a pass, none of them internal: the letter must say 2.
  for (const [day, passed] of [
    ['01', Test.FAILED],
    ['02', Test.FAILED],
    ['03', Test.PASSED],
  ] as const) {
    await aTest({ fileId, start: `2026-04-${day} 09:00`, isInternal: 0, passed });
  }
  // Also failed, but internal. It must appear as the latest internal test and not raise the count
  // of failures to 3.
  await aTest({ fileId, start: '2026-03-20 09:00', isInternal: 1, passed: Test.FAILED });
  const editor = await edit();
  press('מכתב עזיבה');
  // The tag is readable in the text of the dialog, so it was not taken as markup.
  await opens('נועה <b> לוי ת.ז 123456782');
  press('שלח לתלמיד');
  // The address is checked after the preview, so the user sees the letter before being told what
  // is missing.
  await acknowledge('יש להגדיר כתובת אימייל תקינה לתלמיד');
  // Set in the form only and never saved. The letter goes there all the same, as the address is
  // read from the form when sending.
  editor.get(EmailField).value = 'noa@example.com';
  press('מכתב עזיבה');
  await opens('מבחן פנימי אחרון');
  press('שלח לתלמיד');
  await acknowledge('מכתב עזיבה נשלח בהצלחה');
  const { letter, recipients } = (await sent()) as { letter: string[]; recipients: object };
  expect(recipients).toEqual({ student: 'noa@example.com' });
  // Leaves out the first four paragraphs and compares the next seven, from the name to the
  // closing. Here the name is escaped, because the paragraphs are sent as HTML.
  expect(letter.slice(4, 11)).toEqual([
    '<p dir="RTL">   כי  נועה &lt;b&gt; לוי ת.ז 123456782</p>',
    '<p dir="RTL">   קיבלה:</p>',
    '<p dir="RTL">   2.5 שיעורי נהיגה (לפי 40 דקות)</p>',
    '<p dir="RTL">   מבחן פנימי אחרון ביום 20/3/26</p>',
    '<p dir="RTL">   נכשל ב 2 טסטים </p>',
    '<p dir="RTL"> הוזן בברוש בתאריך   1/2/26</p>',
    '<p dir="RTL">   בברכה</p>',
  ]);
  // The signature goes along as the preview shows it.
  expect(letter.at(-1)).toMatch(/^<p dir="RTL"><img src="data:image/);
  // Parses the last recorded request as a page: the signature must arrive as the source of an
  // image, and its data must not show up as text.
  const page = new DOMParser().parseFromString(await vendor.read((await vendor.received()).length - 1), 'text/html');
  expect(page.querySelector('img')?.src).toBe(SIGNATURE);
  expect(page.body.textContent).not.toContain('data:');
});

test('letters name the teacher that the study file has by now', async () => {
  const ron = await aTeacher();
  ron.person!.firstName = 'רון';
  await ron.person!.save();
  // Set before the editor opens, so it records the loads made from then on.
  const reload = vi.spyOn(studentsManager, 'loadStudentFileByIdAndConfig');
  const editor = await edit();
  const file = student.files.first()!;
  file.defaultTeacherId = ron.id;
  await studentsManager.saveStudentFile(file);
  // Fired by hand in place of the file editor, which announces a saved file with this event.
  editor.fire(new controllerEvents.StudentFileEdited({ studentFileId: file.id }));
  // Pressing the button before the load has finished could still show the former teacher.
  await vi.waitFor(() => expect(reload).toHaveResolved());
  press('מכתב עזיבה');
  await opens('אני רון לוי');
});

test('links go to the phone; a student who is not stored gets the welcome letter alone', async () => {
  // Resolves to true without handing anything to a phone.
  const write = vi.mocked(handOff.writeTextMessage).mockResolvedValue(true);
  await edit();
  press('קישורים');
  await opens('1.תחילת תהליך הנהיגה');
  press('שלח לתלמיד');
  await vi.waitFor(() => expect(write).toHaveBeenCalledOnce());
  const [numbers, text] = write.mock.calls[0]!;
  // The 52 lines are the greeting, fifty lines of links and the signature. The number is stored as
  // plain digits and goes out with hyphens.
  expect([numbers, text.split('\n\r').length]).toEqual([['050-123-4567'], 52]);
  await navigation.pop();

  const editor = await openScreen(navigation, new controllerEvents.StudentCreationRequested());
  fill('שם פרטי*', 'דן');
  fill('אי-מייל', 'dan@example.com');
  editor.all(RadioField)[0]!.checked = true;
  editor.get(TabPanel).activate('others');
  press('קישורים');
  // The links need a stored student with a study file, since the signature names the teacher of
  // that file.
  await acknowledge('יש לשמור תחילה');
  press('מכתב לחדש/ה');
  await opens('שלום לך דן');
  press('שלח לתלמיד');
  // The student's address is valid here; it is the missing address of the teacher that stops the
  // letter.
  await acknowledge('יש להגדיר כתובת אימייל תקינה למורה');
  await settingsManager.setUserSetting('myEmail', 'teacher@example.com');
  // Makes the server refuse this one report, to reach the message about the failure.
  await vendor.behave('reports/newStudentLetter.php', 'refuse');
  press('מכתב לחדש/ה');
  await opens('שלום לך דן');
  press('שלח לתלמיד');
  await acknowledge('שליחת ההודעה לתלמיד החדש נכשלה');
  // The refused request was recorded too, so the letter can still be checked.
  expect(((await sent()) as { letter: string[] }).letter[0]).toBe('שלום לך דן ');
});
