import { type Child, toNodes } from '../Component';

/** How many letters the longest word has. Numbers, dates and times are words too. */
export function widestWord(contents: readonly Child[]): number {
  let widest = 0;
  for (const content of contents) {
    const text =
      typeof content === 'string'
        ? content
        : toNodes(content)
            .map((node) => node.textContent)
            .join(' ');
    for (const word of text.split(/\s+/)) widest = Math.max(widest, word.length);
  }
  return widest;
}
