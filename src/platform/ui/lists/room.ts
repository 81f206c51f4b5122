import { type Child, toNodes } from '../Component';

const textOf = (content: Child): string =>
  typeof content === 'string' ? content : toNodes(content).reduce((text, node) => `${text} ${node.textContent}`, '');

const longest = (texts: readonly string[]) => texts.reduce((length, text) => Math.max(length, text.length), 0);

/**
 * The room that a column needs, in `rem`, by rule of thumb: measuring letters would cost more than it gains. With the
 * `least`, no word breaks, be it a number, a date or a time, and texts take two lines. The `wish` holds them in one.
 */
export function roomFor(title: string, contents: readonly Child[]): { least: number; wish: number } {
  const texts = contents.map(textOf);
  const text = longest(texts);
  const word = longest([title, ...texts].flatMap((one) => one.split(/\s+/))) * 0.56;
  return {
    least: Math.max(word, Math.min(text / 2, 16) * 0.56) + 0.75,
    wish: Math.max(word, Math.min(text, 16) * 0.5, title.length * 0.45),
  };
}
