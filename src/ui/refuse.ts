import type { Component } from '../platform/ui/Component';
import { Field } from '../platform/ui/fields/Field';
import { findField } from '../platform/ui/fields/Form';
import { alert } from '../platform/ui/messageBox';
import { showField } from './showField';

/** Why something isn't saved: a message under the title "שגיאה", or a title alone; and the field that it is about. */
export type Refusal = string | { message?: string; title?: string; field?: string | Field | undefined };

/** Tells the user, marks the field that it is about until it changes, and leads there. */
export async function refuse(screen: Component, refusal: Refusal): Promise<void> {
  const { message, title, field: about } = typeof refusal === 'string' ? { message: refusal } : refusal;
  const field = typeof about === 'string' ? findField(screen, about) : about;
  const marked = screen.all(Field).filter((one) => one.invalid || one === field);
  for (const one of marked) {
    one.invalid = true;
    const stop = one.on('change', () => {
      one.invalid = false;
      stop();
    });
  }
  await (message === undefined ? alert(title ?? '') : alert(title ?? 'שגיאה', message));
  if (field) showField(field);
}
