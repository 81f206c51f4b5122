import type { Database } from '../Database';
import { fullName } from '../fragments';

const FIRST = `
  SELECT people.idNum, ${fullName()}
  FROM teachers JOIN people ON people.rowid = teachers.personId
  WHERE teachers.isDeleted IS NOT 1 ORDER BY teachers.rowid LIMIT 1`;

/** Who the school is to the vendor's server: its first teacher. */
export const teachers = {
  async loadFirstTeacherIdNumAndName(this: Database): Promise<{ id: number; name: string } | undefined> {
    const [first] = (await this.query(FIRST)).rows;
    return first && { id: Number(first[0]), name: String(first[1]) };
  },

  async loadFirstTeacherIdNum(this: Database): Promise<number | undefined> {
    return (await this.loadFirstTeacherIdNumAndName())?.id;
  },

  /** The first teacher at work; 0 when there is none. */
  loadDefaultTeacherId(this: Database): Promise<number> {
    return this.number('SELECT min(rowid) FROM teachers WHERE isActive = 1 AND isDeleted IS NOT 1');
  },
};
