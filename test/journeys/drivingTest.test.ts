/*
 * Takes one student from registration to a passed driving test, and a second one through a failed
 * test whose form is sent to the vendor's server. Settings come first, because the text messages
 * and the form checked later depend on the address, the switches and the Russian greeting entered
 * there. The clock is moved by hand between the steps: to a day on which the student is too young,
 * to the next day, and to an hour when the tests can be completed. Text messages are caught in the
 * page and read back from there.
 */
import { expect, test } from 'vitest';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

test('a driving test waits for the right age, is moved and passed, and the student hears of it; a failed one goes out as a form', async () => {
  const { page, context, press, open } = await newTeacher();
  page.setDefaultTimeout(30_000);
  const answer = (name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).click();
  const choose = (option: string) => page.getByRole('option', { name: option, exact: true }).click();
  const turnTo = (tab: string) => page.getByRole('tab', { name: tab }).click();
  const field = (name: string) => page.getByRole('combobox', { name });
  const at = (time: string) => page.clock.setFixedTime(new Date(`2027-03-${time}+02:00`));
  // The phone would open its text messages.
  await page.addInitScript(() => {
    // The script runs anew at each page load, so a reload starts with an empty list.
    const sent: string[] = [];
    // A link clicked by code is noted and not followed. Its address is decoded, so that the
    // message can be compared as plain text.
    HTMLAnchorElement.prototype.click = function () {
      sent.push(decodeURIComponent(this.href));
    };
    Object.assign(globalThis, { sent });
  });
  const sent = () => page.evaluate(() => (globalThis as unknown as { sent: string[] }).sent);

  await at('02T09:00');
  await openDemoSchool(page);
  await open('הגדרות');
  await turnTo('כללי');
  await enter(page.getByLabel('אי-מייל שלי'), 'teacher@school.example');
  await turnTo('טסטים');
  await page.getByLabel('שליחת מסרון לתוצאת טסט ?').click();
  await press('אישור');
  await open('מסרונים');
  await turnTo('טסט');
  const russian = page.getByRole('tabpanel', { name: 'טסט', exact: true }).locator('.field-set', { hasText: 'רוסית' });
  // Index 2 picks the third Russian group of fields on this tab; its greeting is the one that the
  // message about the changed time must begin with.
  await enter(russian.nth(2).getByLabel('לפני שם התלמיד'), 'Здравствуйте');
  await press('אישור');

  await open('צור תלמיד');
  await enter(page.getByLabel('שם פרטי'), 'אלה');
  await enter(page.getByLabel('שם משפחה'), 'פלד');
  await enter(page.getByLabel('ת.ז'), '321456782');
  await page.getByLabel('נקבה').check();
  await enter(page.getByLabel('טלפון', { exact: true }), '0501234567');
  await field('לידה').click();
  // Sixteen years and nine months after 3 June 2010 is 3 March 2027, so on 2 March she is one day
  // too young.
  await press('חמישי, 3 יוני 2010');
  await press('אישור');
  await turnTo('שונות');
  await page.getByLabel('שליחת מסרון לטסט ?').click();
  await field('שפת מסרונים').click();
  await choose('רוסית');
  await turnTo('דרגות רשיון');
  await press('הוסף');
  await field('רשיון').click();
  await choose('ידני B');
  await press('אישור');
  await choose('מזדה ידני');
  await choose('הסכם רגיל');
  await press('לא');

  const entry = (name: string) =>
    page.locator('.calendar-carouselitembodyentry').filter({ visible: true, hasText: name });
  const students = page.locator('#calendarStudentsIcon');
  const listed = page.locator('.student-list:visible [data-row]');
  // Leaves the calendar ready for `book`: the kind of entry is set to a test and Ella is the
  // chosen student. The icon is pressed once to open the list and again to close it.
  const scheduleElla = async () => {
    await press('שיעור');
    await answer('טסט');
    await students.click();
    await enter(page.getByLabel('שם או ת.ז').filter({ visible: true }), 'אלה');
    await listed.filter({ hasText: 'אלה פלד' }).click();
    await students.click();
  };
  const book = async (time: string) => {
    await press(`קביעת רשומה ב-${time}`);
    await answer('כן');
  };
  await scheduleElla();
  await book('12:00');
  await page.getByRole('dialog').getByText('לתלמיד טרם מלאו 16 שנים ו9 חודשים').waitFor();
  await answer('אישור');

  // A day later she is old enough. What else is missing is only told.
  await at('03T09:00');
  // The reload drops the kind and the student that were chosen, so they are chosen again. It also
  // empties the list of messages.
  await page.reload();
  await scheduleElla();
  await book('12:00');
  await page.getByRole('dialog', { name: 'פגי תוקף' }).getByRole('button').click();
  await entry('אלה').locator('.calendar-entryface').click();
  await press('שנה שעה');
  await press('12:40');
  // One message is expected since the reload: the greeting, the name, the old time of 12:00 and
  // then the new one of 12:40.
  await expect
    .poll(sent)
    .toEqual([
      expect.stringMatching(/^sms:0501234567\?body=Здравствуйте אלה פלד {2}03-03-2027 12:00, {2}03-03-2027 {2}12:40,/),
    ]);

  // The day is drawn anew once the test is stored.
  await page
    .locator('.calendar-carouselitembodyrow:visible', { hasText: '12:40' })
    .filter({ hasText: 'אלה' })
    .waitFor();

  // A result is entered on a test that is already completed, so the status is changed first, and
  // the entry is opened once its button shows the new status.
  const enterResult = async (name: string, result: string) => {
    await entry(name).getByRole('button', { name: 'הזמנה' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'בוצע', exact: true }).click();
    await entry(name).getByRole('button', { name: 'בוצע' }).waitFor();
    await entry(name).locator('.calendar-entryface').click();
    await press('תוצאה');
    await field('עבר טסט?').click();
    await choose(result);
  };
  // By now both 12:40 and 13:10 have passed, so either test can be completed.
  await at('03T14:00');
  await enterResult('אלה', 'עבר');
  await press('אישור');
  await page.getByText('שליחת מסרון על טסט עבר לתלמיד').waitFor();
  await answer('אישור');
  // The first message told of the new time, and this second one of the result.
  await expect.poll(sent).toHaveLength(2);
  await expect.poll(() => entry('אלה').innerText()).toContain('עבר');

  await students.click();
  // The search still holds Ella's name and would hide the other students.
  await enter(page.getByLabel('שם או ת.ז').filter({ visible: true }), '');
  await press('הצג');
  const name = (await listed.first().locator('.student-name').innerText()).replace(/\s*!$/, '');
  await listed.first().click();
  await students.click();
  // The kind of entry is still a test, as `scheduleElla` left it.
  await book('13:10');
  await page.getByRole('dialog', { name: 'פגי תוקף' }).getByRole('button').click();
  await enterResult(name, 'נכשל');
  await field('שימוש במצמד').click();
  await choose('לא תקין');
  await press('שלח טופס טסט');
  await page.getByText('טופס הטסט נוצר ונשלח בהצלחה').waitFor();
  await answer('אישור');
  const received = await (await page.request.get('/vendor/received')).json();
  // The server keeps what it has received, so the latest form is taken.
  const form = received.findLast(({ path }: { path: string }) => path === 'reports/testForm.php').body;
  // The one fault that was chosen reaches the server with the category it belongs to.
  expect(form.failureReasons).toEqual([{ category: 'שליטה ברכב', name: 'שימוש במצמד', severity: 'לא תקין' }]);
  await press('אישור');
  await answer('ביטול');
  await expect.poll(() => entry(name).innerText()).toContain('נכשל');

  await entry('אלה').locator('.calendar-entryface').click();
  await press('כרטסת');
  await page.getByRole('tabpanel', { name: 'כרטסת' }).getByRole('img', { name: 'עבר', exact: true }).waitFor();
  await context.close();
});
