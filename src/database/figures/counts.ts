/*
 * Counts the teachers and the agreements that are not marked as deleted; a row whose mark is null
 * counts as well.
 */
import type { Database } from '../Database';

export const counts = {
  loadNumberOfTeachers(this: Database): Promise<number> {
    return this.number('SELECT count(*) FROM teachers WHERE isDeleted IS NOT 1');
  },

  countTeachers(this: Database): Promise<number> {
    return this.loadNumberOfTeachers();
  },

  countAgreements(this: Database): Promise<number> {
    return this.number('SELECT count(*) FROM agreements WHERE isDeleted IS NOT 1');
  },
};
