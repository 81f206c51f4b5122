/*
 * Defines a chapter of a licence stage, with a name and an order index, and links it up to its
 * stage through `licenseStageId`.
 */
import { belongsTo } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { LicenseStage } from './LicenseStage';

export class LicenseChapter extends record('LicenseChapter', 'licenseChapters', {
  name: text(),
  orderIndex: int(),
  licenseStageId: int(),
}) {
  static readonly associations = {
    licenseStage: belongsTo(() => LicenseStage, 'licenseStageId'),
  };
  declare licenseStage?: LicenseStage;
}
