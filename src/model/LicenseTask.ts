/*
 * Defines a task within a licence chapter, with an order index and a description, and links it up
 * to its chapter through `licenseChapterId`.
 */
import { belongsTo } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { LicenseChapter } from './LicenseChapter';

export class LicenseTask extends record('LicenseTask', 'licenseTasks', {
  name: text(),
  orderIndex: int(),
  licenseChapterId: int(),
  descriptionHtml: text(),
}) {
  static readonly associations = {
    licenseChapter: belongsTo(() => LicenseChapter, 'licenseChapterId'),
  };
  declare licenseChapter?: LicenseChapter;
}
