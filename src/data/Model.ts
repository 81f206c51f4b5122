import { service } from '../core/services';
import { RecordStore } from '../platform/RecordStore';
import type { Sql } from '../platform/sqlite/Connection';
import { type AnyModelClass, type AssociationKind, type Associations, linksOf } from './associations';
import { convert, type Fields, type ValuesOf } from './fields';
import type { ComputedValues } from './loadConfig';

export type Data = Readonly<Record<string, unknown>>;

/** A class of records: one table, its columns, and the records that they are tied to. */
export interface ModelClass<R extends Model = Model> extends AnyModelClass<R> {
  new (data?: Data): R;
  readonly modelName: string;
  readonly fields: Fields;
  readonly associations?: Associations;
  /** Computed values that a record of this class brings along when it is loaded alone. */
  readonly computed?: ComputedValues;
}

/** Says that the record's values come from a row, and need no initial ones. */
export const FROM_ROW: Data = {};

/**
 * The base of every record. A record is new (`phantom`) until it has a row, whose id it then carries.
 * Associated records stand under their property; setting one sets the foreign key too.
 */
export class Model {
  id = 0;
  #held: Record<string, Model | RecordStore<Model> | undefined> | undefined;
  /** Properties whose record had no id yet when it was set. */
  #unlinked: Set<string> | undefined;
  /** Properties that hold only the children added here, not yet the stored ones. */
  #unfetched: Set<string> | undefined;
  /** What the row held when it was last read or written here. */
  #stored: Readonly<Record<string, unknown>> | undefined;

  constructor(data?: Data) {
    linksOf(this.modelClass);
    if (data === FROM_ROW) return;
    const { fields } = this.modelClass;
    const initial: Record<string, unknown> = {};
    // A heavy column that has not been loaded stays absent, so that saving leaves it alone.
    for (const name in fields) if (!(fields[name]!.heavy && data?.id)) initial[name] = fields[name]!.initial;
    Object.assign(this, initial);
    if (data) this.setData(data);
  }

  get modelClass(): ModelClass {
    return this.constructor as ModelClass;
  }

  /** True until the record has a row of its own. */
  get phantom(): boolean {
    return !this.id;
  }

  getModelName(): string {
    return this.modelClass.modelName;
  }

  doesHaveField(name: string): boolean {
    return name === 'id' || name in this.modelClass.fields;
  }

  equals(other: Model | undefined): boolean {
    return other !== undefined && other.id === this.id && other.modelClass === this.modelClass;
  }

  get(name: string): unknown {
    return (this as Record<string, unknown>)[name];
  }

  /** Sets a field by name, turned into the field's own type; other names are ignored. */
  set(name: string, value: unknown): void {
    const field = this.modelClass.fields[name];
    if (field) Object.assign(this, { [name]: convert(field, value) });
    else if (name === 'id') this.id = Number(value) || 0;
  }

  setData(data: Data): void {
    for (const name in data) if (data[name] !== undefined) this.set(name, data[name]);
  }

  /** The values of all fields, and with `associated` the owned records' too. */
  getData(associated = false): Record<string, unknown> {
    const data: Record<string, unknown> = { id: this.id };
    for (const name in this.modelClass.fields) data[name] = this.get(name);
    return associated ? Object.assign(data, this.getAssociatedData()) : data;
  }

  /** The owned records that are held, as plain data under the associations' names. */
  getAssociatedData(): Record<string, unknown> {
    return this.prepareAssociatedData(['hasOne', 'hasMany']);
  }

  /** A record that leads back to one `above` it, as a study file does to its student, isn't followed any further. */
  prepareAssociatedData(kinds?: readonly AssociationKind[], above: readonly Model[] = []): Record<string, unknown> {
    const data: Record<string, unknown> = {};
    const line = [...above, this];
    const serialise = (record: Model) => ({ ...record.getData(), ...record.prepareAssociatedData(kinds, line) });
    for (const { property, many, association } of linksOf(this.modelClass).values()) {
      if (kinds && !kinds.includes(association.kind)) continue;
      const held = this.#held?.[property];
      if (many) {
        data[association.dataName ?? property] =
          held instanceof RecordStore ? held.allRecords.filter((one) => !line.includes(one)).map(serialise) : [];
      } else {
        const one = this.held(property);
        if (one instanceof Model && !line.includes(one)) {
          data[association.dataName ?? one.getModelName()] = serialise(one);
        }
      }
    }
    return data;
  }

  /** What stands under an association's property. One record counts only while the foreign key means it. */
  held(property: string): Model | RecordStore<Model> | undefined {
    const held = this.#held?.[property];
    const { many, association } = linksOf(this.modelClass).get(property)!;
    if (many) {
      if (held) return held;
      const empty = new RecordStore<Model>();
      this.attach(property, empty);
      this.#unfetched = new Set(this.#unfetched).add(property);
      return empty;
    }
    if (!(held instanceof Model)) return undefined;
    return this.#unlinked?.has(property) || held.id === this.get(association.foreignKey) ? held : undefined;
  }

  /** Puts loaded records in their place; the foreign key already names them. */
  attach(property: string, loaded: Model | RecordStore<Model> | undefined): void {
    this.#held ??= {};
    this.#held[property] = loaded;
    this.#unfetched?.delete(property);
  }

  hold(property: string, held: Model | RecordStore<Model> | undefined): void {
    this.attach(property, held);
    const { many, association } = linksOf(this.modelClass).get(property)!;
    if (many) return;
    this.set(association.foreignKey, held instanceof Model ? held.id : 0);
    if (held instanceof Model && held.phantom) this.#unlinked = new Set(this.#unlinked).add(property);
    else this.#unlinked?.delete(property);
  }

  /** Takes over the ids of records that were new when they were set here. */
  linkHeld(): void {
    for (const property of this.#unlinked ?? []) this.hold(property, this.#held?.[property]);
  }

  /** The columns that a save names: all that were loaded or set, but those that triggers keep. */
  getColumns(): { names: string[]; values: (number | string)[] } {
    const names: string[] = [];
    const values: (number | string)[] = [];
    const { fields } = this.modelClass;
    for (const name in fields) {
      const field = fields[name]!;
      const value = this.get(name) as number | string | undefined;
      if (value === undefined || field.persist === false || field.readonly) continue;
      names.push(name);
      values.push(value);
    }
    return { names, values };
  }

  /** Whether the field isn't as the row was when it was last read or written here. */
  isChanged(name: string): boolean {
    return !this.#stored || this.#stored[name] !== this.get(name);
  }

  /** Remembers what the row holds now; the answer goes back to what it held before, if that is still known. */
  markStored(): () => void {
    const before = this.#stored;
    const marked = { ...(this as Record<string, unknown>) };
    this.#stored = marked;
    return () => {
      this.#stored = this.#stored === marked ? before : undefined;
    };
  }

  /** Has the next save write all fields: they belong together, whatever others have stored meanwhile. */
  markChanged(): void {
    this.#stored = undefined;
  }

  /** Takes over what the row holds by now without this record's doing. */
  learn(data: Data): void {
    const names = Object.keys(data).filter((name) => data[name] !== undefined);
    this.setData(data);
    this.#stored = { ...this.#stored, ...Object.fromEntries(names.map((name) => [name, this.get(name)])) };
  }

  /** The row that the record got was undone. */
  markNew(): void {
    this.id = 0;
    this.markChanged();
  }

  /** Writes this record's row. Inside a transaction, give its `Sql`. */
  async save(sql?: Sql): Promise<this> {
    await service('Records').save(this, sql);
    return this;
  }

  /** Saves the owned records first, deepest first, then this one: all of them or none. */
  async saveIncludingHasOneAssociations(sql?: Sql): Promise<this> {
    await service('Records').saveWithOwned(this, sql);
    return this;
  }

  /** Removes the row. Screens never do: they set `isDeleted` and save. */
  async erase(sql?: Sql): Promise<void> {
    await service('Records').erase(this, sql);
  }

  /** What stands under a property, an association's or a heavy field's, loaded first where it is not here yet. */
  async fetch<K extends keyof this & string>(property: K, sql?: Sql): Promise<this[K]> {
    const link = linksOf(this.modelClass).get(property);
    if (link ? !this.#isLoaded(property) : this.get(property) === undefined && !this.phantom) {
      await service('Records').fetch(this, property, sql);
    }
    return this[property];
  }

  /** Loads all associations, and theirs, meeting each record once. */
  async loadAssociations(sql?: Sql): Promise<void> {
    await service('Records').loadAssociations(this, sql);
  }

  #isLoaded(property: string): boolean {
    return this.held(property) !== undefined && !this.#unfetched?.has(property);
  }
}

/** What the record layer does for a record. */
export interface RecordOperations {
  save(record: Model, sql?: Sql): Promise<void>;
  saveWithOwned(record: Model, sql?: Sql): Promise<void>;
  erase(record: Model, sql?: Sql): Promise<void>;
  fetch(record: Model, property: string, sql?: Sql): Promise<void>;
  loadAssociations(record: Model, sql?: Sql): Promise<void>;
}

declare module '../core/services' {
  interface Services {
    Records: RecordOperations;
  }
}

/**
 * The base class for the records of one table, built on `parent` where kinds of records share answers:
 *
 *     export class Lesson extends record('Lesson', 'lessons', { length: int(), studentEntryId: int() }) {
 *       static readonly associations = { studentEntry: hasOne(() => StudentEntry, 'studentEntryId') };
 *       declare studentEntry?: StudentEntry;
 *     }
 */
export function record<F extends Fields, P extends Model = Model>(
  modelName: string,
  table: string,
  fields: F,
  parent?: abstract new (data?: Data) => P,
) {
  const base = class extends ((parent ?? Model) as typeof Model) {
    static readonly modelName = modelName;
    static readonly table = table;
    static readonly fields = fields;
  };
  return base as unknown as {
    new (data?: Partial<ValuesOf<F>> & { id?: number }): P & ValuesOf<F>;
    readonly modelName: string;
    readonly table: string;
    readonly fields: F;
  };
}
