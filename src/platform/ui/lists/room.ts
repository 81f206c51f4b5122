import { type Child, toNodes } from '../Component';

const textOf = (content: Child): string =>
  typeof content === 'string' ? content : toNodes(content).reduce((text, node) => `${text} ${node.textContent}`, '');

const longest = (texts: readonly string[]) => texts.reduce((length, text) => Math.max(length, text.length), 0);

/**
 * The room that a column needs, in `rem`, by rule of thumb: measuring letters would cost more than it gains. `least`
 * holds its longest word; numbers, dates and times are words too. `wish` holds its texts, if they aren't long.
 */
export function roomFor(title: string, contents: readonly Child[]): { least: number; wish: number } {
  const texts = contents.map(textOf);
  const word = longest([title, ...texts].flatMap((text) => text.split(/\s+/))) * 0.56;
  return { least: word + 0.75, wish: Math.max(Math.min(longest(texts), 16) * 0.5, title.length * 0.42, word) };
}
