/*
 * Defines a named stage of a licence, with its order index.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class LicenseStage extends record('LicenseStage', 'licenseStages', {
  name: text(),
  description: text(),
  orderIndex: int(),
  licenseId: int(),
}) {}
