/*
 * Takes the contact form through one confirmation after another: no subject, no content, a failed
 * sending and a successful one. The steps build on each other, as each fills in what the one
 * before was refused for.
 */
import { expect, test, vi } from 'vitest';
import { aTeacher, emptySchool } from '../../test/school';
import { openScreen, showScreens } from '../../test/screens';
import { useOwnVendor } from '../../test/vendor';
import { controllerEvents } from '../core/events/controllerEvents';
import { TextAreaField, TextField } from '../platform/ui/fields/TextField';
import { press, seen } from '../platform/ui/testing';

test('a question stays until it has been sent, and closes when that has been read', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const vendor = useOwnVendor();
  await emptySchool();
  await aTeacher();
  const navigation = await showScreens();
  const form = await openScreen(navigation, new controllerEvents.ContactFormRequested());
  // The name arrives with the teacher, who is loaded after the form opens. The request checked at
  // the end needs that teacher.
  await vi.waitFor(() => expect(form.get(TextField, 'name').value).toBe('מורה לוי'));
  // Confirms the form, then closes the message with a button of the same label. The form has to be
  // in front while the message stands, even after a success.
  const told = async () => {
    press('אישור');
    await vi.waitFor(() => expect(seen('dialog p.message-box-text')).toBeDefined());
    const message = seen('dialog p.message-box-text')!.textContent;
    expect(navigation.activeView).toBe(form);
    press('אישור');
    await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
    return message;
  };
  expect(await told()).toBe('יש לכתוב נושא');
  form.get(TextField, 'subject').value = 'חשבוניות';
  expect(await told()).toBe('תוכן פניה אינו יכול להיות ריק');
  form.get(TextAreaField, 'content').value = 'איך מבטלים?';
  await vendor.behave('reports/contactForm.php', 'fail');
  expect(await told()).toBe('השליחה נכשלה');
  await vendor.behave('reports/contactForm.php', 'answer');
  expect(await told()).toBe('הפניה נשלחה בהצלחה');
  await vi.waitFor(() => expect(navigation.views).toHaveLength(1));
  // The last request is taken, since the failed attempt may have been received too.
  const sent = (await vendor.received()).at(-1)!;
  expect(sent.body).toMatchObject({ subject: 'חשבוניות', teacher: { Person: { firstName: 'מורה' } } });
});
