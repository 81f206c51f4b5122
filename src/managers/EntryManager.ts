import type { LoadConfig } from '../data/loadConfig';
import type { ModelClass } from '../data/Model';
import type { Database } from '../database/Database';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import type { ItemManager, SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { changeEntries } from './changeEntries';
import { Manager } from './Manager';

export type ItemClass = ModelClass<CalendarItem>;

/** What the services of all kinds of calendar items share: each loads, saves and announces the items of its kind. */
export abstract class EntryManager<C extends ItemClass> extends Manager implements ItemManager<InstanceType<C>> {
  protected abstract readonly model: C;

  loadEntries(config?: LoadConfig<C>): Promise<RecordStore<InstanceType<C>>> {
    return this.db.loadRecordsByConfig(this.model, config);
  }

  loadEntryById(id: number, config?: LoadConfig<C>): Promise<InstanceType<C> | undefined> {
    return this.db.loadRecordByIdAndConfig(id, this.model, config);
  }

  /** Writes an item with all that it owns; inside a transaction, through its `db`. */
  protected abstract store(item: InstanceType<C>, db?: Database): Promise<InstanceType<C>>;

  /** Tells the screens, once the caller has its result. */
  protected abstract announce(item: InstanceType<C>, isNew: boolean): void;

  async save(item: InstanceType<C>, { db = this.db, silent }: SaveOptions = {}): Promise<InstanceType<C>> {
    const isNew = item.phantom;
    const saved = await this.store(item, db);
    if (!silent) db.onCommit(() => this.announce(saved, isNew));
    return saved;
  }

  changeStatus(item: InstanceType<C>, status: number): Promise<InstanceType<C>> {
    return changeEntries([item.getEntry()], { status }, () => this.save(item));
  }

  /** The item stays stored, marked as deleted. */
  deleteEntry(item: InstanceType<C>): Promise<InstanceType<C>> {
    return changeEntries([item.getEntry()], { isDeleted: 1 }, () => this.save(item));
  }
}
