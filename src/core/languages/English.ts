/*
 * Uses the shared `untranslatedMenu` object itself as its menu, without a copy.
 */
import { untranslatedMenu } from './untranslatedMenu';

export const English = { menu: untranslatedMenu };
