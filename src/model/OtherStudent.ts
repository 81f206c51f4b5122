/*
 * Defines a student role that is tied to a professional through `teacherOtherStudentId`, and that
 * also links a person, a licence and a pickup place. `PersonRole` is the base it has in common
 * with other roles of a person, such as students and sponsors.
 */
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { PersonRole } from './kinds/PersonRole';
import { License } from './License';
import { Person } from './Person';
import { Place } from './Place';
import { Professional } from './Professional';

export class OtherStudent extends record(
  'OtherStudent',
  'otherStudents',
  {
    personId: int(),
    pickupPlaceId: int(),
    isDeleted: int(),
    isActive: int(1),
    teacherOtherStudentId: int(),
    licenseId: int(),
  },
  PersonRole,
) {
  static readonly associations = {
    license: belongsTo(() => License, 'licenseId', { dataName: 'license' }),
    person: hasOne(() => Person, 'personId'),
    place: hasOne(() => Place, 'pickupPlaceId', { shared: true }),
    professional: hasOne(() => Professional, 'teacherOtherStudentId', { shared: true }),
  };
  declare license?: License;
  declare place?: Place;
  declare professional?: Professional;
}
