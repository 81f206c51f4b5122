import { presenceOf, text } from '../data/fields';
import type { Model } from '../data/Model';
import { userSetting } from './settings';

/** The health declaration's signature, an image as a data address, and whether there is one. */
export const signatureFields = {
  coronaSignature: text('', { heavy: true }),
  isCoronaSigned: presenceOf('coronaSignature'),
};

/** What a student signs for: the student entry of a lesson or test, or the test of another school's student. */
export type Signed = Model & { coronaSignature: string; isCoronaSigned: number };

export function isSigned(record: Signed): boolean {
  // The signature itself is there only once it was fetched or written.
  const signature: string | undefined = record.coronaSignature;
  return signature === undefined ? record.isCoronaSigned === 1 : signature !== '';
}

/** The signature as a small image in a line of text. The picture follows as soon as it is loaded. */
export function signatureImage(record: Signed): HTMLImageElement | undefined {
  if (!isSigned(record)) return undefined;
  const width = userSetting('calendarEntryFontSize') / 3;
  const image = new Image();
  image.alt = 'חתימה';
  Object.assign(image.style, {
    width: `${width}px`,
    height: `${width / 2}px`,
    border: '1px solid',
    marginInlineStart: '0.25em',
  });
  // A word says as much as a picture that can't be read, which browsers draw as a broken one even without its address.
  const giveWay = () => image.replaceWith(image.alt);
  image.onerror = giveWay;
  record.fetch('coronaSignature').then((address) => {
    if (address.startsWith('data:image/')) image.src = address;
    else giveWay();
  });
  return image;
}
