/*
 * Holds a text under a key, together with numbers for three message languages.
 */
import { text } from '../data/fields';
import { record } from '../data/Model';

export class Message extends record('Message', 'messages', {
  key: text(),
  value: text(),
}) {
  static readonly LANGUAGE_HEBREW = 1;
  static readonly LANGUAGE_ARABIC = 2;
  static readonly LANGUAGE_RUSSIAN = 3;
}
