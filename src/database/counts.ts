/*
 * Counts teachers, including those whose isDeleted mark is null.
 */
import type { Database } from './Database';

export const counts = {
  loadNumberOfTeachers(this: Database): Promise<number> {
    return this.number('SELECT count(*) FROM teachers WHERE isDeleted IS NOT 1');
  },
};
