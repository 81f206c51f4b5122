import { toStrip } from '../test/strip.ts';
import type { Received } from './party.ts';
import { toHtml } from './render.ts';

/** Where a stand-in for the receipt printer sends the bytes that it is given. */
export const PRINTER = 'printer';

const STYLE = `
  .strip { padding: 1.5rem 1rem; margin: auto; background: #fff; box-shadow: 0 1px 6px #0003; font: 15px/1.35 monospace;
    inline-size: 32ch; direction: ltr; text-align: center }
  .strip i { display: inline-block; inline-size: 1ch; font-style: normal }`;

/** As the printer writes: every character to the right of the one before, whatever its language. */
export const toPicture = ({ body }: Received): string => {
  const lines = toStrip(body as number[]).map((line) =>
    Array.from(line, (character) => `<i>${toHtml(character)}</i>`).join(''),
  );
  return `<style>${STYLE}</style><pre class="strip">${lines.join('\n')}</pre>`;
};
