import { Calendar } from '../src/calendar/Calendar';
import { DailyItemBody } from '../src/calendar/daily/DailyItemBody';
import { NewDailyCarousel } from '../src/calendar/daily/NewDailyCarousel';
import { database } from '../src/database/Database';
import { startOrder } from '../src/managers/startOrder';
import type { CalendarItem } from '../src/model/kinds/CalendarItem';
import { Connection } from '../src/platform/sqlite/Connection';
import { create } from '../src/platform/ui/Component';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';
import { ENTRIES, fillDay } from './fullDay';
import { type Measure, mainThreadTime, painted } from './measure';
import { openSchool } from './school';

/** Beyond all that the generated school has booked. */
const DAY = new Date(2026, 5, 1);
const EVE = new Date(2026, 4, 31);
/** The two schools take turns, since the machine's mood changes over seconds. */
const TURNS = 4;
const ROUNDS = 5;
const STEPS = 21;
/** Of the phone, in pixels. */
const WIDTH = 390;

interface Times {
  /** From the end of the gesture to the finished rows; the page is still sliding in. */
  swipe: number;
  /** The same rows from records that are at hand. */
  build: number;
}

const draw = (body: DailyItemBody, entries: readonly CalendarItem[]) =>
  (body as unknown as { showEntries(entries: readonly CalendarItem[]): void }).showEntries(entries);

/** Layout belongs to a finished row. */
const layOut = (body: DailyItemBody) => body.scrollHeight;

/** The calendar as a phone shows it, on the day before the full one. */
async function openEve(connection: Connection): Promise<Calendar> {
  database.connect(connection);
  for (const service of startOrder) await service.init();
  const screen = create(Calendar);
  screen.style.cssText = `position: fixed; inset: 0; inline-size: ${WIDTH}px`;
  screen.calendar.set({ day: EVE });
  document.body.append(screen);
  while (!screen.down(DailyItemBody)?.childElementCount) await new Promise(requestAnimationFrame);
  return screen;
}

/** Turns to the full day; the body that it fills comes at once, the day is there for good when `arrived` resolves. */
function turnToDay(screen: Calendar): { body: DailyItemBody; arrived: Promise<void> } {
  const carousel = screen.get(NewDailyCarousel);
  const arrived = new Promise<void>((resolve) => {
    const stop = carousel.on('activeitemchange', () => {
      stop();
      resolve();
    });
  });
  carousel.turn(1);
  const body = screen.all(DailyItemBody).find(({ item }) => item.date.getTime() === DAY.getTime())!;
  return { body, arrived };
}

async function measureOn(connection: Connection, rounds: number): Promise<Times> {
  const screen = await openEve(connection);

  const times: Times = { swipe: Number.POSITIVE_INFINITY, build: Number.POSITIVE_INFINITY };
  for (let round = 0; round < rounds; round++) {
    let begin = performance.now();
    const { body, arrived } = turnToDay(screen);
    await body.whenUpToDate();
    layOut(body);
    times.swipe = Math.min(times.swipe, performance.now() - begin);
    await arrived;

    const { entries } = body;
    if (entries.length < ENTRIES) throw new Error(`The day has ${entries.length} entries`);
    draw(body, []);
    layOut(body);
    begin = performance.now();
    draw(body, entries);
    layOut(body);
    times.build = Math.min(times.build, performance.now() - begin);

    draw(body, []);
    screen.calendar.set({ day: EVE });
    await body.whenUpToDate();
  }
  screen.destroy();
  return times;
}

/** A swipe to a day with sixty entries of every kind. */
export async function swipeToFullDay(): Promise<Measure[]> {
  const { connection: alone } = await Connection.open('day alone', { storage: 'memory' });
  await upgradeDatabase(alone);
  const school = await openSchool();
  for (const connection of [alone, school]) {
    database.connect(connection);
    await fillDay(DAY);
  }
  await measureOn(alone, 2);
  const small: Times[] = [];
  const large: Times[] = [];
  for (let turn = 0; turn < TURNS; turn++) {
    small.push(await measureOn(alone, ROUNDS));
    large.push(await measureOn(school, ROUNDS));
  }
  database.connect(undefined);
  for (const connection of [alone, school]) connection.terminate();
  const best = (times: readonly Times[], what: keyof Times) => Math.min(...times.map((time) => time[what]));
  const [swipeOnSmall, swipe, build] = [best(small, 'swipe'), best(large, 'swipe'), best(large, 'build')];
  const show = (time: number) => `${time.toFixed(1)} ms`;
  return [
    {
      name: 'a swipe to a full day, ten years / that day alone',
      ratio: swipe / swipeOnSmall,
      limit: 1.5,
      note: `(${show(swipe)} over ${show(swipeOnSmall)})`,
    },
    {
      name: 'a swipe to a full day / its tiles from memory',
      ratio: swipe / build,
      limit: 2,
      note: `(${show(swipe)} over ${show(build)})`,
    },
  ];
}

/** An empty page of the phone's size with the application's styles, and nothing of its code. */
function openEmptyPage(): Document {
  const frame = document.createElement('iframe');
  frame.style.cssText = `position: fixed; inset: 0; border: 0; inline-size: ${WIDTH}px; block-size: ${innerHeight}px`;
  document.body.append(frame);
  const page = frame.contentDocument!;
  page.documentElement.dir = 'rtl';
  page.body.style.blockSize = '100vh';
  const style = page.createElement('style');
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules].map(({ cssText }) => cssText));
  style.textContent = rules.join('\n');
  page.head.append(style);
  return page;
}

/** What the next day costs the page's main thread, until nothing moves any more. */
export async function stepToFullDay(): Promise<Measure[]> {
  const { connection } = await Connection.open('full day', { storage: 'memory' });
  await upgradeDatabase(connection);
  database.connect(connection);
  await fillDay(DAY);
  const screen = await openEve(connection);
  const empty = openEmptyPage();
  const steps: number[] = [];
  const markups: number[] = [];
  const measure = async (times: number[], work: () => unknown) => {
    await painted();
    const before = await mainThreadTime();
    await work();
    await painted();
    times.push((await mainThreadTime()) - before);
  };
  for (let round = 0; round < STEPS; round++) {
    await measure(steps, () => turnToDay(screen).arrived);
    const day = screen.all(DailyItemBody).find(({ entries }) => entries.length >= ENTRIES)!;
    const { outerHTML } = day.item;
    await measure(markups, () => {
      empty.body.innerHTML = outerHTML;
    });
    empty.body.replaceChildren();
    screen.calendar.set({ day: EVE });
    await day.whenUpToDate();
  }
  screen.destroy();
  database.connect(undefined);
  connection.terminate();
  const [step, markup] = [Math.min(...steps), Math.min(...markups)];
  return [
    {
      name: 'main thread: a step to a full day / its finished markup in an empty page',
      ratio: step / markup,
      limit: 2,
      note: `(${step.toFixed(1)} ms over ${markup.toFixed(1)} ms)`,
    },
  ];
}
