/*
 * Defines a bank record with a number and a name.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class Bank extends record('Bank', 'banks', {
  bankNumber: int(),
  name: text(),
}) {}
