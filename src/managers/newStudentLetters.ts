import { greeting, paragraphs } from './newStudentLetter.he';

/** A greeting in plain text, then paragraphs of rich text. */
export type Letter = readonly string[];

function toParagraph(line: string): string {
  const rich = line
    .replace(/^# (.*)/, '*_$1_*')
    .replace(/^· /, '*· *')
    .replace(/\*(.+?)\*/g, '<strong>$1</strong>')
    .replace(/_(.+?)_/g, '<u>$1</u>');
  return `<p dir="RTL">${rich}</p>`;
}

function toLetter(form: '$1' | '$2'): Letter {
  const lines = paragraphs.replace(/\{(.*?)\|(.*?)\}/g, form).split('\n');
  return [greeting, ...lines.map(toParagraph)];
}

/** The letters for schools that have none of their own. */
export const newStudentLetters = { male: toLetter('$1'), female: toLetter('$2') };

/** Reads the JSON text of a letter; undefined for anything else. */
export function parseLetter(text: unknown): Letter | undefined {
  try {
    const letter: unknown = JSON.parse(String(text));
    return Array.isArray(letter) && letter.length && letter.every((part) => typeof part === 'string')
      ? letter
      : undefined;
  } catch {
    return undefined;
  }
}
