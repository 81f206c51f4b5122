/*
 * Carries records between SQLite tables and model objects. A load runs one statement for a class
 * and its joined records, builds the objects row by row, then fetches children level by level,
 * each level going through `load` again. Saving compares a record with what it last knew of its
 * row, and takes that knowledge back if the statement fails or its transaction is undone. The
 * operations on single records are registered as the service `Records`.
 */
import { provide, service } from '../core/services';
import { RecordStore } from '../platform/RecordStore';
import type { Sql } from '../platform/sqlite/Connection';
import type { Value } from '../platform/sqlite/protocol';
import { linksOf } from './associations';
import { convert } from './fields';
import type { AssociatedConfig, LoadConfig } from './loadConfig';
import { buildLoadQuery, type Level } from './loadQuery';
import { FROM_ROW, Model, type ModelClass, type RecordOperations } from './Model';

/** Fills the computed values of loaded documents: numbers in their series, VAT rates. */
export interface DocumentValues {
  /**
   * Works on the given documents in place and returns nothing; the load waits for it before
   * handing out its records.
   */
  fill(documents: readonly Model[], wanted: NonNullable<AssociatedConfig<unknown>['custom']>, sql: Sql): Promise<void>;
}

/**
 * Types `service('DocumentValues')`, which `complete` asks for only where a level has `custom`.
 */
declare module '../core/services' {
  interface Services {
    DocumentValues: DocumentValues;
  }
}

/** Loads the records of a class that a configuration describes, in its order. */
export async function loadRecords<C extends ModelClass>(
  sql: Sql,
  modelClass: C,
  config: LoadConfig<C> = {},
): Promise<RecordStore<InstanceType<C>>> {
  return new RecordStore(await load(sql, modelClass, config));
}

/** Without a configuration, the record comes alone but for the computed values that its class wants. */
export async function loadRecord<C extends ModelClass>(
  sql: Sql,
  modelClass: C,
  id: number,
  config: AssociatedConfig<C> = { custom: modelClass.computed },
): Promise<InstanceType<C> | undefined> {
  // The id is spread last, so it replaces an id condition in `config` while other conditions must
  // still hold. The caller's configuration is copied, not changed. A caller that passes one has to
  // name `custom` itself, as the class's default then no longer applies.
  const fields = { ...config.fields, conditions: { ...config.fields?.conditions, id: { equals: id } } };
  const [record] = await load(sql, modelClass, { ...config, fields } as LoadConfig<C>);
  return record;
}

async function load<C extends ModelClass>(
  sql: Sql,
  modelClass: C,
  config: LoadConfig<C>,
  owners?: { foreignKey: string; ids: readonly number[] },
): Promise<InstanceType<C>[]> {
  const query = buildLoadQuery(modelClass, config, owners);
  const { rows } = await sql.query(query.sql, query.values);
  // Fills `records` at every level of the query as a side effect. All rows must be built before
  // `complete` runs, because it collects the owners' ids from those lists.
  for (const row of rows) build(query.level, row);
  await complete(sql, query.level);
  return query.level.records as InstanceType<C>[];
}

/** Is the joined record there, with everything that it can't be without? */
function isPresent(level: Level, row: readonly Value[]): boolean {
  // A left join yields NULL for the row id where nothing matched. An owner whose required town is
  // missing counts as absent too, even though its own columns are filled.
  return row[level.offset] !== null && level.joined.every((child) => child.optional || isPresent(child.level, row));
}

function build(level: Level, row: readonly Value[]): Model {
  const { modelClass, fieldNames, offset } = level;
  const record = new modelClass(FROM_ROW);
  const values = record as unknown as Record<string, unknown>;
  values.id = row[offset];
  // The columns follow the row id in the order of `fieldNames`. A class with six loaded fields at
  // offset 0 takes positions 0 to 6, so the next joined level starts at 7. NULL becomes the
  // field's initial value.
  for (let i = 0; i < fieldNames.length; i++) {
    const name = fieldNames[i]!;
    values[name] = convert(modelClass.fields[name]!, row[offset + 1 + i]);
  }
  // Makes the values just read the state that later changes are measured against.
  record.markStored();
  for (const { link, level: child } of level.joined) {
    if (isPresent(child, row)) record.attach(link.property, build(child, row));
  }
  // A joined row that serves several top rows is built once for each, so a level may hold several
  // records with the same id.
  level.records.push(record);
  return record;
}

/** Loads the children that the configuration names: one statement for all owners of a level, all asked at once. */
async function complete(sql: Sql, level: Level): Promise<void> {
  // Ends the recursion, and spares a statement with an empty list of owners.
  if (!level.records.length) return;
  const wanted = (level.config.associations ?? {}) as Record<string, AssociatedConfig<ModelClass> | undefined>;
  const children = [...linksOf(level.modelClass).values()].map(async ({ key, property, many, association }) => {
    const config = wanted[key];
    if (!config || !many) return;
    const { foreignKey } = association;
    const ids = [...new Set(level.records.map(({ id }) => id))];
    const loaded = await load(sql, association.model(), config, { foreignKey, ids });
    // Grouping reads the foreign key from the child, so it must be among the child's loaded
    // fields. The groups keep the order of the statement.
    const byOwner = Map.groupBy(loaded, (child) => child.get(foreignKey) as number);
    // An owner without children gets an empty store, not undefined. Owners that share an id get
    // separate stores made from the same child records.
    for (const owner of level.records) owner.attach(property, new RecordStore(byOwner.get(owner.id) ?? []));
  });
  const { custom } = level.config;
  // These run side by side, so `fill` can't count on the children being attached yet. Joined
  // records are already in place.
  await Promise.all([
    ...children,
    ...level.joined.map((joined) => complete(sql, joined.level)),
    custom && service('DocumentValues').fill(level.records, custom, sql),
  ]);
}

async function insert(record: Model, sql: Sql): Promise<void> {
  const { names, values } = record.getColumns();
  const marks = names.map(() => '?').join(', ');
  const statement = `INSERT INTO ${record.modelClass.table} (${names.join(', ')}) VALUES (${marks})`;
  const { insertId } = await sql.query(statement, values);
  record.id = insertId ?? 0;
  // Another record may get the id next.
  sql.onUndo?.(() => record.markNew());
}

class Records implements RecordOperations {
  async save(record: Model, sql: Sql = service('Database')): Promise<void> {
    // Gives the foreign keys the ids of the held records, so it must come before the columns are
    // read.
    record.linkHeld();
    const { names, values } = record.getColumns();
    // Has to be asked before `markStored`, after which nothing counts as changed.
    const isChanged = names.map((name) => record.isChanged(name));
    // Before the row is written: what is set meanwhile is a change for the next save.
    const forget = record.markStored();
    try {
      if (record.phantom) {
        await insert(record, sql);
      } else {
        // What wasn't changed here stays as others have stored it meanwhile. It is named all the same: triggers go by that.
        const assignments = names.map((name, i) => `${name} = ${isChanged[i] ? '?' : name}`).join(', ');
        const statement = `UPDATE ${record.modelClass.table} SET ${assignments} WHERE rowid = ?`;
        // The bound values are filtered by the same flags as the question marks, which keeps them
        // in step. With no change at all the statement still runs, and SQLite counts the matched
        // row, so 0 means that the row is missing.
        const { changes } = await sql.query(statement, [...values.filter((_, i) => isChanged[i]), record.id]);
        // The row is gone: the record gets a new one, with all of its columns.
        if (!changes) {
          record.markNew();
          // As the record is now new, the second call inserts and can't come back here. The
          // `await` keeps a failure inside this `try`.
          return await this.save(record, sql);
        }
      }
    } catch (error) {
      // Brings the changes back, so that the next save writes them again.
      forget();
      throw error;
    }
    // A statement that succeeded may still be rolled back with its transaction, and the record
    // must then forget what it took for stored.
    sql.onUndo?.(forget);
  }

  async saveWithOwned(record: Model, sql: Sql = service('Database')): Promise<void> {
    const owned = [...linksOf(record.modelClass).values()].filter(
      ({ association }) => association.kind === 'hasOne' && !association.shared,
    );
    // With nothing owned to save, one statement is enough and no transaction is opened.
    if (!owned.some(({ property }) => record.held(property))) return this.save(record, sql);
    await sql.transaction(async (inside) => {
      for (const { property } of owned) {
        const held = record.held(property);
        if (!(held instanceof Model)) continue;
        inside.onUndo?.(() => record.hold(property, held));
        // Owned records go first because the owner's row stores their ids. They may own others in
        // turn, which are saved within the same transaction.
        await this.saveWithOwned(held, inside);
        record.hold(property, held);
      }
      await this.save(record, inside);
    });
  }

  /**
   * Removes this one row. Associated rows and the record object itself are left as they are.
   */
  async erase(record: Model, sql: Sql = service('Database')): Promise<void> {
    await sql.query(`DELETE FROM ${record.modelClass.table} WHERE rowid = ?`, [record.id]);
  }

  async fetch(record: Model, property: string, sql: Sql = service('Database')): Promise<void> {
    const { modelClass } = record;
    const link = linksOf(modelClass).get(property);
    if (!link) {
      // A column name can't be bound as a parameter, so it stands in the statement itself. The
      // value is learnt as the row's own, so it doesn't count as a change; a missing row gives
      // null.
      const { rows } = await sql.query(`SELECT ${property} FROM ${modelClass.table} WHERE rowid = ?`, [record.id]);
      record.learn({ [property]: rows[0]?.[0] ?? null });
      return;
    }
    const { many, association } = link;
    const other = association.model();
    if (many) {
      const owners = { foreignKey: association.foreignKey, ids: [record.id] };
      // A record without an id can't have stored children, so only those it already holds remain.
      const stored = record.id ? await load(sql, other, {}, owners) : [];
      const children = record.held(property) as RecordStore<Model>;
      const isStored = ({ id }: Model) => stored.some((child) => child.id === id);
      // A child that is already held is kept in place of its freshly loaded copy, so unsaved
      // changes and references to it survive. With Rex and Kit stored and Neu added by hand, the
      // result is Rex, Kit, Neu.
      children.setRecords([
        ...stored.map((child) => children.getById(child.id) ?? child),
        ...children.allRecords.filter((child) => !isStored(child)),
      ]);
      record.attach(property, children);
    } else {
      const id = record.get(association.foreignKey) as number;
      // A foreign key of 0 names nobody. If nothing is found, nothing is attached.
      const found = id ? await loadRecord(sql, other, id) : undefined;
      if (found) record.attach(property, found);
    }
  }

  async loadAssociations(record: Model, sql?: Sql, met = new Map<string, Model>()): Promise<void> {
    const keyOf = (model: ModelClass, id: unknown) => `${model.modelName} ${id}`;
    // Entered before following any association, so that a way back, such as owner to pet to owner,
    // finds this object and ends there. The class name is part of the key because ids repeat
    // between tables.
    met.set(keyOf(record.modelClass, record.id), record);
    for (const { property, many, association } of linksOf(record.modelClass).values()) {
      const known = many ? undefined : met.get(keyOf(association.model(), record.get(association.foreignKey)));
      if (known) {
        record.attach(property, known);
        continue;
      }
      await record.fetch(property as never, sql);
      const held = record.held(property);
      // Brings a store, a single record and nothing at all into one list to go through.
      for (const next of held instanceof RecordStore ? held.allRecords : held ? [held] : []) {
        await this.loadAssociations(next, sql, met);
      }
    }
  }
}

// Runs when this module is first imported, so that import has to happen before the operations are
// asked for by name.
provide('Records', new Records());
