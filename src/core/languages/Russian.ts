/*
 * Its menu is the same object that `English` holds.
 */
import { untranslatedMenu } from './untranslatedMenu';

export const Russian = { menu: untranslatedMenu };
