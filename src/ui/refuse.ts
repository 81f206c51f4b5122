import type { Component } from '../platform/ui/Component';
import { RadioField } from '../platform/ui/fields/CheckboxField';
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
  const fields = screen.all(Field);
  for (const one of fields.filter((one) => one.invalid || one === field)) {
    one.invalid = true;
    // Of radio buttons, the user may choose another one.
    const group = fields.filter((other) => other === one || (other instanceof RadioField && other.name === one.name));
    const stops = group.map((other) =>
      other.on('change', () => {
        one.invalid = false;
        for (const stop of stops) stop();
      }),
    );
  }
  await (message === undefined ? alert(title ?? '') : alert(title ?? 'שגיאה', message));
  if (field) showField(field);
}
