/*
 * One working day in the demo school is played through on the calendar: four lessons are booked,
 * then one is completed, one cancelled, one cancelled with a charge and one given to another
 * student. The day's rows are checked after these changes, and the week's tiles must then tell the
 * same story. The helpers look for rows and tiles within the page that is on screen, and the names
 * that booking returns are what the later checks search for.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

const MONDAY_NOON = new Date('2026-03-02T12:00:00+02:00');

const title = (page: Page) => page.getByRole('heading', { level: 1 }).innerText();
/** What is seen of the calendar: its other pages wait beside the screen. */
const shown = (page: Page) => page.locator('.calendar-carousel > :not([inert])').filter({ visible: true });
const row = (page: Page, time: string) =>
  shown(page).locator('.calendar-carouselitembodyrow:visible').filter({ hasText: time });

/** The names of the week's tiles that begin at a time. */
const inWeek = (page: Page, time: string) =>
  shown(page)
    .getByRole('img', { name: new RegExp(`^${time}-`) })
    .evaluateAll((tiles) => tiles.map(({ ariaLabel }) => ariaLabel?.slice(12)));

/**
 * The move is split into eight steps, so that the page sees a drag and not one jump. Going right,
 * from 60 to 340, turns to the next day, and going left turns back.
 */
async function swipe(page: Page, from: number, to: number) {
  await page.mouse.move(from, 500);
  await page.mouse.down();
  await page.mouse.move(to, 500, { steps: 8 });
  await page.mouse.up();
}

/** Presses the buttons of the questions and messages that come up, one after another. */
async function answer(page: Page, ...buttons: string[]) {
  // The order of the names is the order of the questions. A call without names would merely wait
  // until no dialog is left.
  for (const name of buttons) await page.getByRole('dialog').getByRole('button', { name, exact: true }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

async function chooseStudent(page: Page, index: number): Promise<string> {
  const student = page.locator('.student-list:visible [data-row]').nth(index);
  // The list can put an exclamation mark after a name; without it the name can be looked for
  // elsewhere.
  const name = (await student.locator('.student-name').innerText()).replace(/\s*!$/, '');
  await student.click();
  return name;
}

/** Two taps: the free time and the student. */
async function book(page: Page, time: string, student: number): Promise<string> {
  await shown(page)
    .getByRole('button', { name: `קביעת רשומה ב-${time}` })
    .click();
  await answer(page, 'כן');
  const name = await chooseStudent(page, student);
  await answer(page, 'אישור');
  return name;
}

async function changeStatus(page: Page, time: string, ...buttons: string[]) {
  await row(page, time).locator('[data-role=status]').click();
  await answer(page, ...buttons);
}

test('a day of lessons: booked, completed, cancelled, charged and moved; the week shows the same', async () => {
  const { page, context } = await newTeacher();
  await page.clock.setFixedTime(MONDAY_NOON);
  await openDemoSchool(page);

  expect(await title(page)).toBe("ב', 2/3");
  await swipe(page, 60, 340);
  await expect.poll(() => title(page)).toBe("ג', 3/3");
  await swipe(page, 340, 60);
  await expect.poll(() => title(page)).toBe("ב', 2/3");

  const first = await book(page, '12:00', 0);
  expect(await row(page, '12:00').innerText()).toContain(first);
  expect(await row(page, '12:00').locator('[data-role=sum]').innerText()).toContain('100');
  // The bookings lie 40 minutes apart and take the students at indices 0 to 3, so that no two
  // share a name by being the same student.
  const cancelled = await book(page, '12:40', 1);
  const charged = await book(page, '13:20', 2);
  await book(page, '14:00', 3);

  await changeStatus(page, '12:00', 'בוצע');
  await changeStatus(page, '12:40', 'בטל', 'כן');
  await changeStatus(page, '13:20', 'בטל וחייב', 'כן');
  // Both cancelled lessons leave their rows, even the one that is charged.
  await expect.poll(() => row(page, '12:40').innerText()).not.toContain(cancelled);
  await expect.poll(() => row(page, '13:20').innerText()).not.toContain(charged);

  await row(page, '14:00').locator('[data-role=status]').click();
  await page.getByRole('button', { name: 'העבר לתלמיד אחר' }).click();
  await page.getByRole('button', { name: 'הצג', exact: true }).click();
  // Index 5 has no booking yet, so finding this name at 14:00 proves the move.
  const other = await chooseStudent(page, 5);
  await answer(page, 'אישור');
  await expect.poll(() => row(page, '14:00').innerText()).toContain(other);

  await page.getByRole('button', { name: 'יומי או שבועי' }).click();
  // `inWeek` cuts twelve characters off the front of a label, and the time with them. The mark
  // that `chooseStudent` removed is still in the label, hence the one added here.
  await expect.poll(() => inWeek(page, '12:00')).toEqual([`${first}!`]);
  expect(await inWeek(page, '14:00')).toEqual([`${other}!`]);
  expect([...(await inWeek(page, '12:40')), ...(await inWeek(page, '13:20'))]).toEqual([]);
  await swipe(page, 60, 340);
  // The swipe has turned the week, and the lessons at noon must not follow.
  await expect.poll(() => inWeek(page, '12:00')).toEqual([]);
  await context.close();
});
