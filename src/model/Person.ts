import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class Person extends record('Person', 'people', {
  firstName: text(),
  lastName: text(),
  idNum: int(),
  gender: int(),
  nickName: text(),
  address: text(),
  city: text(),
  zipCode: int(),
  cellPhone: text(),
  homePhone: text(),
  workPhone: text(),
  faxPhone: text(),
  comments: text(),
  email: text(),
  profession: text(),
}) {}
