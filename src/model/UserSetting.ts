/*
 * Stores one setting as text, with its key and type.
 */
import { text } from '../data/fields';
import { record } from '../data/Model';

export class UserSetting extends record('UserSetting', 'userSettings', {
  key: text(),
  value: text(),
  type: text(),
}) {}
