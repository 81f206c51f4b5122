/*
 * Names a group of failure reasons, which refer to it by categoryId.
 */
import { text } from '../data/fields';
import { record } from '../data/Model';

export class FailureReasonCategory extends record('FailureReasonCategory', 'failureReasonCategories', {
  name: text(),
}) {}
