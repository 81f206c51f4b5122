import { Model } from '../../data/Model';
import type { Entry } from '../Entry';

/** What any item answers from its entry, wherever it keeps it. */
export abstract class EntryItem extends Model {
  abstract getEntry(): Entry;

  getStatus(): number {
    return this.getEntry().status;
  }

  setStatus(status: number): void {
    this.getEntry().status = status;
  }

  isCancelled(): boolean {
    return this.getEntry().isCancelled();
  }

  getStartDate(): Date {
    return this.getEntry().getStartDate();
  }

  getFinishDate(): Date {
    return this.getEntry().getFinishDate();
  }

  setStartDate(date: Date): void {
    this.getEntry().setStartDate(date);
  }

  setFinishDate(date: Date): void {
    this.getEntry().setFinishDate(date);
  }
}

/** An item whose own `entryId` names its entry. */
export class EntryOwner extends EntryItem {
  declare entry?: Entry;

  getEntry(): Entry {
    return loaded(this, this.entry, 'entry');
  }
}

/** A record that its owner can't be without. */
export function loaded<R>(owner: Model, record: R | undefined, name: string): R {
  if (!record) throw new Error(`${owner.getModelName()} ${owner.id} was loaded without its ${name}`);
  return record;
}
