import { Button, type ButtonLook } from './Button';
import { type Child, create } from './Component';
import { Overlay } from './Overlay';
import { texts } from './texts';
import './messageBox.css';

class MessageBox extends Overlay {
  static override readonly tag: string = 'message-box';
  override closable = false;
  protected override readonly level = 2;
}

export interface Choice<T> {
  text: string;
  value: T;
  icon?: string;
  look?: ButtonLook;
}

export interface Question<T> {
  title?: string;
  /** Plain text; "\n" breaks the line. */
  message?: string;
  /** Stands below the message. */
  content?: Child;
  choices: readonly Choice<T>[];
  /** Whether Escape and the back button close it without a choice. */
  closable?: boolean;
}

function open<T>({ title, message, content, choices, closable = false }: Question<T>, answer: (value?: T) => void) {
  let answered: T | undefined;
  const heading = title && <h2 class="message-box-title">{title}</h2>;
  const box = create(MessageBox, {
    closable,
    ariaLabel: title || message || choices[0]?.text || '',
    onHide: () => answer(answered),
    children: (
      <form
        method="dialog"
        onsubmit={(event) => {
          event.preventDefault();
          box.querySelector<HTMLElement>('[data-look="strong"] button')?.click();
        }}
      >
        {heading}
        {message && <p class="message-box-text">{message}</p>}
        {content}
        <div class="message-box-buttons">
          {choices.map(({ value, look = 'soft', ...choice }) => (
            <Button
              {...choice}
              look={look}
              onTap={() => {
                answered = value;
                void box.hide();
              }}
            />
          ))}
        </div>
      </form>
    ),
  });
  box.show();
  return box;
}

/** A box with buttons of its own; answers the value of the one pressed. */
export function ask<T>(question: Question<T>): Promise<T | undefined> {
  return new Promise((resolve) => void open(question, resolve));
}

let lastAlert: Overlay | undefined;

/** Tells something and resolves when it has been read; a newer alert takes the place of an older. */
export function alert(title = '', message = ''): Promise<void> {
  lastAlert?.destroy();
  return new Promise((resolve) => {
    const choices = [{ text: texts.ok, value: true, look: 'strong' as const }];
    const box = open({ title, message, closable: true, choices }, () => {
      if (lastAlert === box) lastAlert = undefined;
      resolve();
    });
    lastAlert = box;
  });
}

/** Asks a question with yes and no. */
export async function confirm(title = '', message = ''): Promise<boolean> {
  const choices: Choice<boolean>[] = [
    { text: texts.yes, value: true, look: 'strong' },
    { text: texts.no, value: false },
  ];
  return (await ask({ title, message, choices })) ?? false;
}

/** Asks for a text; answers undefined when the user gives none. */
export async function prompt(
  title = '',
  message = '',
  { multiline = false, value = '' }: { multiline?: boolean; value?: string } = {},
): Promise<string | undefined> {
  const label = message || title;
  const input = (
    multiline ? <textarea rows={4} aria-label={label} autofocus /> : <input aria-label={label} autofocus />
  ) as HTMLInputElement | HTMLTextAreaElement;
  input.className = 'message-box-input';
  input.value = value;
  const confirmed = await ask({
    title,
    message,
    content: input,
    choices: [
      { text: texts.cancel, value: false },
      { text: texts.ok, value: true, look: 'strong' },
    ],
  });
  return confirmed ? input.value : undefined;
}
