import { Model } from '../../data/Model';
import type { Person } from '../Person';

/** Someone whom the school knows in one role: a student, a teacher, a client. */
export abstract class PersonRole extends Model {
  declare person?: Person;

  getFormattedName(): string {
    return this.person?.getFormattedName() ?? '';
  }

  getIdNum(): number {
    return this.person?.idNum ?? 0;
  }

  getLastName(): string {
    return this.person?.lastName ?? '';
  }

  getFormattedActualPhone(): string {
    return this.person?.getFormattedActualPhone() ?? 'ללא';
  }

  getFormattedAddress(): string | undefined {
    return this.person?.getFormattedAddress();
  }
}
