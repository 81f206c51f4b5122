/*
 * Takes one student from a finished lesson to a complete, signed set of study tasks and the report
 * sent to the vendor's server. Each round changes something, saves, and reopens the tasks from the
 * same lesson with `again`, so the percentage read next comes from what was kept: 0, then 2, then
 * 100.
 */
import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

test('after a lesson the student’s tasks are marked; at the end of the course the summary is signed and goes out', async () => {
  const { page, context, press, open } = await newTeacher();
  page.setDefaultTimeout(30_000);
  // Ten minutes after the start of the lesson that is booked below for 12:00.
  await page.clock.setFixedTime(new Date('2027-03-01T12:10:00+02:00'));
  await openDemoSchool(page);
  await open('הגדרות');
  await page.getByRole('tab', { name: 'כללי' }).click();
  await enter(page.getByLabel('אי-מייל שלי'), 'teacher@school.example');
  await page.getByRole('tab', { name: 'יומן', exact: true }).click();
  await page.getByText('שימוש במטלות לימוד לאחר ביצוע שיעור').click();
  await press('אישור');

  await press('קביעת רשומה ב-12:00');
  await press('כן');
  const student = page.locator('.student-list:visible [data-row]').first();
  // A trailing exclamation mark is cut off, so 'Noa !' becomes 'Noa'; the name serves below to
  // find the lesson in the calendar.
  const name = (await student.locator('.student-name').innerText()).replace(/\s*!$/, '');
  await student.click();
  await press('אישור');
  const lesson = page.locator('.calendar-carouselitembodyentry').filter({ visible: true, hasText: name });
  await lesson.getByRole('button', { name: 'הזמנה' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'בוצע', exact: true }).click();

  const progress = page.locator('.study-tasks-progress');
  const sign = async (box: Locator) => {
    await box.getByRole('button', { name: 'יצירת חתימה' }).click();
    const pad = page.locator('canvas').last();
    // Hovering scrolls the pad into view, waits until it stands still and puts the mouse at its
    // centre. Only then is its box measured, so the coordinates are still right for the stroke,
    // which runs from the centre to a point 40 pixels in from the top left corner.
    await pad.hover();
    const { x, y } = (await pad.boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(x + 40, y + 40, { steps: 5 });
    await page.mouse.up();
    await press('אישור');
    await box.getByRole('img', { name: 'חתימה' }).waitFor();
  };

  const turnTo = (stage: string) => page.getByRole('tab', { name: stage }).click();
  const again = async () => {
    await lesson.click();
    await press('מטלות לימוד');
    await progress.waitFor();
  };

  // Polled because the tasks open only after the lesson has been marked as done. Later readings
  // follow `again`, which has already waited for the progress line.
  await expect.poll(() => progress.innerText()).toBe('בוצעו 0% מהמשימות');
  await press('כוונון המראות: לא בוצע');
  await sign(page.locator('.chapter-tasks').first());
  await press('אישור');
  await progress.waitFor({ state: 'detached' });

  await again();
  expect(await progress.innerText()).toBe('בוצעו 2% מהמשימות');
  // The button's name carries the state of the task, so finding it under its new name shows that
  // the mark was kept.
  await press('כוונון המראות: בוצע');
  for (const stage of ['שלב א', 'שלב ב', 'שלב ג', 'שלב ד']) {
    await turnTo(stage);
    // `all` doesn't wait but takes the chapters present at that moment, and `.active` limits them
    // to the stage just turned to.
    for (const chapter of await page.locator('.study-tasks .tab.active .chapter-tasks').all()) {
      // The button is held down for 900 milliseconds, a long press rather than a tap.
      await chapter.locator('.signature-frame').click({ delay: 900 });
    }
  }
  await press('אישור');
  await progress.waitFor({ state: 'detached' });

  await again();
  expect(await progress.innerText()).toBe('בוצעו 100% מהמשימות');
  await turnTo('שלב ד');
  const summary = page.locator('.study-summary');
  await sign(summary.locator('.signature-box').first());
  await sign(summary.locator('.signature-box').last());
  await press('אישור');
  await progress.waitFor({ state: 'detached' });

  await again();
  await turnTo('שלב ד');
  await press('הדפסת מטלות לימוד');
  const received = async () => {
    const all: { path: string; body: { percentage: number } }[] = await (
      await page.request.get('/vendor/received')
    ).json();
    // The newest report counts. Until one has arrived this gives undefined, and the poll below
    // asks again.
    return all.findLast(({ path }) => path === 'reports/studyTasks.php')?.body.percentage;
  };
  await expect.poll(received).toBe(100);
  await context.close();
});
