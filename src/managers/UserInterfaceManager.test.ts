/*
 * Drives the user interface manager through real dialogs: each test opens a question, presses what
 * a user would press and then awaits the answer. Only the hand-off to the phone is replaced, so
 * calls and opened addresses can be checked without leaving the test. The promise of a question
 * must not be awaited before the presses, since it resolves only through them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import * as handOff from '../platform/phone/handOff';
import { press, seen } from '../platform/ui/testing';
import { networkManager } from './NetworkManager';
import { userInterfaceManager as ui } from './UserInterfaceManager';

// With spy, the module keeps its real functions and their calls are recorded; the two that would
// leave the app are replaced before each test.
vi.mock(import('../platform/phone/handOff'), { spy: true });

beforeEach(() => {
  vi.mocked(handOff.openAddress).mockResolvedValue(true);
  vi.mocked(handOff.dial).mockResolvedValue(true);
});

/**
 * Waits until the dialog has left the page, so that the next look for one doesn't find the old
 * one.
 */
const closed = () => vi.waitFor(() => expect(seen('dialog')).toBeUndefined());

test('one choice is asked for, with what is chosen already marked', async () => {
  const data = [
    { text: 'ידני (B)', value: 0 },
    { text: 'אוטומטי', value: 1 },
  ];
  // The selected value is 0 on purpose: it is falsy and must still be marked.
  const choice = ui.promptUserForSelection(data, { selectedValue: 0, title: 'רכב' });
  expect(seen('[aria-selected=true]')?.textContent).toBe('ידני (B)');
  press('אוטומטי');
  expect(await choice).toBe(1);

  const searched = ui.promptUserForSelectionWithSearchField(data);
  const search = seen('input') as HTMLInputElement;
  // An open bracket alone is an invalid regular expression, so this shows that the search takes
  // the text literally.
  search.value = '(';
  search.dispatchEvent(new Event('input', { bubbles: true }));
  await vi.waitFor(() => expect(seen('[role=option]')?.textContent).toBe('ידני (B)'));
  press('ידני (B)');
  expect(await searched).toBe(0);

  const unpicked = ui.promptUserForSelectionWithSearchField(data);
  press('אישור');
  expect(await unpicked).toBe(0);

  // An empty list asks nothing and logs an error; the spy keeps that out of the output and counts
  // it.
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(await ui.promptUserForSelection([])).toBeUndefined();
  expect(error).toHaveBeenCalledOnce();
});

test('several labels are checked, at least one where none is not enough', async () => {
  const choice = ui.promptUserForMultiCheckbox(['אפס', 'אחת', 'שתיים'], [], false);
  const confirm = [...seen('dialog')!.querySelectorAll('button')].find(({ textContent }) => textContent === 'אישור')!;
  const boxes = seen('dialog')!.querySelectorAll<HTMLInputElement>('input');
  expect(confirm.disabled).toBe(true);
  // The third box is clicked before the first, yet the answer follows the order of the labels: 0,
  // then 2.
  boxes[2]!.click();
  boxes[0]!.click();
  expect(confirm.disabled).toBe(false);
  confirm.click();
  expect(await choice).toEqual([0, 2]);
  await closed();
});

test('records are ticked, all of them with one box', async () => {
  const labelFn = ({ id }: { id: number }) => `רכב ${id}`;
  expect(await ui.promptUserToSelect([], { title: 'רכבים', labelFn })).toBeUndefined();
  const options = { title: 'רכבים', labelFn, selectedIndices: [7], allowNoneSelected: false };
  const choice = ui.promptUserToSelect([{ id: 7 }, { id: 9 }], options);
  const [all] = seen('dialog')!.querySelectorAll<HTMLInputElement>('input');
  const confirm = seen('dialog .panel-bottom button') as HTMLButtonElement;
  // Record 7 is ticked at first. One click on the box for all ticks both records, and the second
  // click clears them, which disables the button. The third click below ticks them again, so the
  // answer is 0 for all, then 7 and 9.
  all!.click();
  all!.click();
  expect(confirm.disabled).toBe(true);
  all!.click();
  confirm.click();
  expect(await choice).toEqual([0, 7, 9]);
  await closed();
});

test('the one number is called at once, of several the one chosen', async () => {
  await ui.handleCallForPhoneNumbers(['050-1111111']);
  expect(handOff.dial).toHaveBeenLastCalledWith('050-1111111');
  const calling = ui.handleCallForPhoneNumbers(['050-1111111', '050-2222222']);
  press('050-2222222');
  await calling;
  expect(handOff.dial).toHaveBeenLastCalledWith('050-2222222');
  await closed();
  // Going back picks no number, so the count stays at the two earlier calls.
  const back = ui.handleCallForPhoneNumbers(['050-1111111', '050-2222222']);
  press('חזור');
  await back;
  expect(handOff.dial).toHaveBeenCalledTimes(2);
});

test('a file is fetched once, and shown without a network afterwards', async () => {
  // A random name makes sure that no file from an earlier run is already stored under it.
  const name = `${crypto.randomUUID()}.pdf`;
  const isOnline = vi.spyOn(networkManager, 'isOnline').mockReturnValue(false);
  expect(await ui.ViewLocalFileOrDownloadIt('/vendor/reports/TAKANOT.pdf', name)).toBe(false);
  isOnline.mockReturnValue(true);
  expect(await ui.ViewLocalFileOrDownloadIt('/vendor/reports/TAKANOT.pdf', name)).toBe(true);
  isOnline.mockReturnValue(false);
  // The address leads nowhere and there is no network, so success means that the stored copy was
  // opened.
  expect(await ui.ViewLocalFileOrDownloadIt('/nowhere', name)).toBe(true);
  const [address] = vi.mocked(handOff.openAddress).mock.lastCall!;
  expect(await (await fetch(address)).text()).toMatch(/^%PDF/);
  // The document is passed as base64 and must come out decoded to the same text.
  await ui.viewingPDFDocument(btoa('%PDF-1.4'));
  expect(await (await fetch(vi.mocked(handOff.openAddress).mock.lastCall![0])).text()).toBe('%PDF-1.4');
});
