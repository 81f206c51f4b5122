import { Field } from './fields/Field';

const isOnScreen = (element: HTMLElement) => element.checkVisibility() && !element.closest('[inert], .leaving');

/** Finds what is on the screen, the topmost dialog first. */
export function seen(selector: string, within: ParentNode = document): HTMLElement | undefined {
  return [...within.querySelectorAll<HTMLElement>(selector)].filter(isOnScreen).at(-1);
}

/** Presses the visible button, tab, option or field with that text or label. */
export function press(label: string, within: ParentNode = document): void {
  const buttons = [
    ...within.querySelectorAll<HTMLElement>('button, [role=button], [role=tab], [role=option], .field-label'),
  ];
  const found = buttons.filter(
    (button) => isOnScreen(button) && (button.ariaLabel ?? button.textContent?.trim()) === label,
  );
  if (!found.length) throw new Error(`No button "${label}" on the screen`);
  found.at(-1)!.click();
}

/** Gives the visible field of that label a value, as a user's entry would. */
export function fill(label: string, value: unknown, within: ParentNode = document): void {
  const fields = [...within.querySelectorAll<HTMLElement>('.field')].filter(isOnScreen);
  const found = fields.findLast((field): field is Field => field instanceof Field && field.label === label);
  if (!found) throw new Error(`No field "${label}" on the screen`);
  found.value = value;
  found.dispatchEvent(new Event('input', { bubbles: true }));
}
