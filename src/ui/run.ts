import { mask, unmask } from '../platform/ui/Mask';
import { texts } from '../platform/ui/texts';
import { showFailure } from './showFailure';

let masking = 0;

export interface RunOptions {
  /** What the mask says meanwhile; false leaves the screen free. */
  mask?: string | false;
}

/**
 * Does some work under the mask, which goes again however the work ends, and shows the user what went wrong. Answers
 * whether all went well: what builds on the work belongs inside it.
 */
export async function run(work: () => unknown, { mask: text = texts.wait }: RunOptions = {}): Promise<boolean> {
  if (text !== false) {
    masking++;
    mask(text);
  }
  try {
    await work();
    return true;
  } catch (error) {
    unmask();
    await showFailure(error);
    return false;
  } finally {
    if (text !== false && --masking === 0) unmask();
  }
}
