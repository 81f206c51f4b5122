/*
 * Fields whose value is a string, differing mostly in the input element they hold, and the clamp
 * that number fields use too. Typed text passes `read` unchanged, `accept` makes a string of any
 * value, and `display` puts it in the input.
 */
import { InputField } from './InputField';

export class TextField extends InputField<string> {
  static override readonly tag: string = 'text-field';
  protected override readonly empty: string = '';

  protected override accept(value: string): string {
    // Null and undefined become an empty text; String alone would make the words "null" and
    // "undefined" of them.
    return String(value ?? '');
  }
  protected override read(text: string): string {
    return text;
  }
  protected override display(value: string): void {
    // An input that already holds the text is left alone and keeps its caret.
    if (this.control.value !== value) this.control.value = value;
  }
}

export class EmailField extends TextField {
  static override readonly tag: string = 'email-field';
  protected override readonly control = (<input type="email" dir="auto" autocomplete="off" />) as HTMLInputElement;
}

export class PasswordField extends TextField {
  static override readonly tag: string = 'password-field';
  protected override readonly control = (
    <input type="password" dir="auto" autocomplete="current-password" />
  ) as HTMLInputElement;
}

/** Grows with its text. */
export class TextAreaField extends TextField {
  static override readonly tag: string = 'text-area-field';
  protected override readonly control = (<textarea dir="auto" />) as HTMLTextAreaElement;
}

/** Digits that stay text, so a telephone number keeps its leading zero. Only a number that code sets is limited. */
export class DigitsField extends TextField {
  static override readonly tag: string = 'digits-field';
  protected override readonly control = (
    <input type="tel" inputmode="numeric" autocomplete="off" />
  ) as HTMLInputElement;
  minValue: number | undefined;
  maxValue: number | undefined;

  protected override accept(value: string | number): string {
    return super.accept(typeof value === 'number' ? String(limit(value, this)) : value);
  }
}

/**
 * A bound that is undefined doesn't limit. The lower one is applied last and wins where they
 * cross: 5 with a minimum of 10 and a maximum of 3 gives 10.
 */
export function limit(value: number, { minValue = -Infinity, maxValue = Infinity }: Bounds): number {
  return Math.max(minValue, Math.min(maxValue, value));
}

export interface Bounds {
  minValue?: number | undefined;
  maxValue?: number | undefined;
}
