/*
 * Opens real dialogs and answers them by button, keyboard or closeTopOverlay, which stands for the
 * back button. The calls are not awaited at once: the promise is kept, the box is worked while it
 * is open, and then the answer is awaited. A box that failed to settle would therefore show as a
 * test that times out.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { mask, unmask } from './Mask';
import { alert, confirm, prompt } from './messageBox';
import { closeTopOverlay } from './Overlay';
import { press, seen } from './testing';

afterEach(unmask);

describe('message boxes', () => {
  test('show text as text and answer what was chosen', async () => {
    const told = alert('שגיאה', '<b>לא</b>\nנשמר');
    expect(seen('dialog')?.textContent).toContain('<b>לא</b>');
    press('אישור');
    await told;
    const sure = confirm('למחוק?');
    press('כן');
    expect(await sure).toBe(true);
    const refused = confirm('למחוק?');
    press('לא');
    expect(await refused).toBe(false);
    expect(document.querySelector('dialog')).toBeNull();
  });

  test('ask for a text, confirmed with Enter or given up', async () => {
    const name = prompt('שם', '', { value: 'נועה' });
    // The typed text lands behind the preset value, so the field has the focus and its caret at
    // the end without a click.
    await userEvent.keyboard(' לוי{Enter}');
    expect(await name).toBe('נועה לוי');
    const none = prompt('שם', '', { multiline: true });
    press('ביטול');
    expect(await none).toBeUndefined();
  });

  test('a newer alert takes the place of an older, and only an alert closes by the back button', async () => {
    const first = alert('אחת');
    const second = alert('שתיים');
    // No button was pressed for this one: opening the second alert destroys the first, and that
    // settles its promise.
    await first;
    expect(closeTopOverlay()).toBe(true);
    await second;
    const asked = confirm('למחוק?');
    // True means that the call was dealt with, not that the box closed: the button can still be
    // pressed on the next line.
    expect(closeTopOverlay()).toBe(true);
    press('לא');
    expect(await asked).toBe(false);
    expect(closeTopOverlay()).toBe(false);
  });

  test('stand above the mask, which blocks all else', async () => {
    const clicked: string[] = [];
    const button = document.createElement('button');
    // Covers the whole window, so any point hits this button unless something lies above it.
    button.style.cssText = 'position:fixed;inset:0;inline-size:100%';
    button.onclick = () => clicked.push('below');
    document.body.append(button);
    const told = alert('שמירה');
    mask('40%');
    mask('80%');
    expect(document.querySelectorAll('.mask')).toHaveLength(1);
    expect(seen('[role=status]')?.textContent).toBe('80%');
    expect(document.elementFromPoint(5, 5)).not.toBe(button);
    expect(closeTopOverlay()).toBe(true);
    await told;
    // The mask answers true as well and stays, until unmask takes it away.
    expect(closeTopOverlay()).toBe(true);
    expect(seen('[role=status]')).toBeTruthy();
    unmask();
    expect(document.elementFromPoint(5, 5)).toBe(button);
    button.remove();
  });
});
