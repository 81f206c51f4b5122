import { uncapitalize } from '../core/text';
import { Message } from '../model/Message';
import { type Joining, Manager } from './Manager';
import { hebrewTemplates } from './messageTemplates';

export type Occasion = keyof typeof hebrewTemplates;
type Language = 'hebrew' | 'arabic' | 'russian';
export type MessageKey = `${Language}${Occasion}`;

const occasions = Object.keys(hebrewTemplates) as Occasion[];

/** `part1`, `part2` and so on, as a template is stored. */
export const writeParts = (parts: readonly string[]) =>
  JSON.stringify(Object.fromEntries(parts.map((part, index) => [`part${index + 1}`, part])));

/** The parts of a template; one that can't be read has none. */
export function readParts(template: string | undefined): Readonly<Record<string, string | undefined>> {
  try {
    return JSON.parse(template ?? '') ?? {};
  } catch {
    return {};
  }
}

/** Arabic and Russian templates begin empty, with as many parts as the Hebrew ones. */
const defaults = Object.fromEntries(
  occasions.flatMap((occasion) => {
    const parts = hebrewTemplates[occasion];
    const empty = writeParts(parts.map(() => ''));
    return [
      [`hebrew${occasion}`, writeParts(parts)],
      [`arabic${occasion}`, empty],
      [`russian${occasion}`, empty],
    ];
  }),
);

/** The key of an occasion's template in a student's `messageLanguage`. */
export function messageKey(messageLanguage: number, occasion: Occasion): MessageKey {
  if (messageLanguage === Message.LANGUAGE_RUSSIAN) return `russian${occasion}`;
  return messageLanguage === Message.LANGUAGE_ARABIC ? `arabic${occasion}` : `hebrew${occasion}`;
}

/** The texts that students are sent when something is set, changed or cancelled. */
export class MessagesManager extends Manager {
  /** By occasion with a small first letter. */
  readonly defaultMessages = Object.fromEntries(
    occasions.map((occasion) => [uncapitalize(occasion), writeParts(hebrewTemplates[occasion])]),
  ) as Readonly<Record<Uncapitalize<Occasion>, string>>;

  #messages = new Map<string, Message>();

  protected override async prepare(): Promise<void> {
    this.#messages = await this.db.loadMessages(defaults);
  }

  getIsReady(): boolean {
    return this.isReady;
  }

  /** The JSON text of the template's parts. */
  getMessage(key: MessageKey): string | undefined {
    return this.#messages.get(key)?.value;
  }

  getMessages(): Record<string, string> {
    return Object.fromEntries([...this.#messages].map(([key, { value }]) => [key, value]));
  }

  getMessagesKeys(): string[] {
    return [...this.#messages.keys()];
  }

  /** Nothing happens for a key that there isn't. */
  async setMessage(
    key: MessageKey,
    value: string | number,
    { db = this.db }: Joining = {},
  ): Promise<Message | undefined> {
    const message = this.#messages.get(key);
    if (!message) return undefined;
    const before = message.value;
    const restore = () => {
      message.value = before;
    };
    message.value = String(value);
    db.onUndo(restore);
    try {
      return await message.save(db);
    } catch (error) {
      restore();
      throw error;
    }
  }
}

export const messagesManager = new MessagesManager();
