import { toSeconds } from '../platform/DateUtils';
import type { Binding } from '../platform/sqlite/protocol';
import { type Link, linksOf } from './associations';
import type { AssociatedConfig, Conditions, LoadConfig, Operators } from './loadConfig';
import type { Model, ModelClass } from './Model';

/** One class within a load: its place in the statement and in the rows. */
export interface Level {
  modelClass: ModelClass;
  config: AssociatedConfig<ModelClass>;
  alias: string;
  /** Position of the row id in a row; the fields follow it. */
  offset: number;
  fieldNames: string[];
  joined: { link: Link; optional: boolean; level: Level }[];
  /** The records that a load has built at this level. */
  records: Model[];
}

export interface LoadQuery {
  sql: string;
  values: Binding[];
  level: Level;
}

const COMPARISONS: Record<keyof Operators, (column: string, value: unknown) => [string, Binding[]]> = {
  equals: (column, value) => [`${column} = ?`, [toBinding(value)]],
  not: (column, value) =>
    Array.isArray(value)
      ? [`coalesce(${column}, '') NOT IN (SELECT value FROM json_each(?))`, [value.map(toBinding) as string[]]]
      : [`${column} IS NOT ?`, [toBinding(value)]],
  larger: (column, value) => [`${column} > ?`, [toBinding(value)]],
  // A span of time holds little. Without this hint SQLite would read all that a vehicle or teacher ever had instead.
  between: (column, value) => [
    `likelihood(${column} >= ?, 0.001) AND likelihood(${column} <= ?, 0.001)`,
    (value as unknown[]).map(toBinding),
  ],
  containedIn: (column, value) => [
    `${column} IN (SELECT value FROM json_each(?))`,
    [(value as unknown[]).map(toBinding) as string[]],
  ],
  like: (column, value) => [`${column} LIKE ? ESCAPE '\\'`, [`%${String(value).replace(/[\\%_]/g, '\\$&')}%`]],
};

function toBinding(value: unknown): Binding {
  return value instanceof Date ? toSeconds(value) : (value as Binding);
}

function columnOf(level: Level, field: string): string {
  if (field === 'id') return `${level.alias}.rowid`;
  const known = level.modelClass.fields[field];
  if (!known || known.persist === false) throw new Error(`${level.modelClass.modelName} has no column "${field}"`);
  return `${level.alias}.${field}`;
}

function compileConditions(
  level: Level,
  conditions: Conditions<ModelClass>,
  word: 'AND' | 'OR',
  values: Binding[],
): string {
  const parts: string[] = [];
  for (const [name, condition] of Object.entries(conditions)) {
    if (condition === undefined) continue;
    if (name === 'and' || name === 'or') {
      const inner = name === 'and' ? 'AND' : 'OR';
      const groups = (Array.isArray(condition) ? condition : [condition]) as Conditions<ModelClass>[];
      const texts = groups.map((group) => compileConditions(level, group, inner, values)).filter(Boolean);
      if (texts.length) parts.push(`(${texts.join(` ${inner} `)})`);
      continue;
    }
    const column = columnOf(level, name);
    const comparisons = Object.entries(condition as Operators)
      .filter(([, value]) => value !== undefined)
      .map(([operator, value]) => {
        const [text, bound] = COMPARISONS[operator as keyof Operators](column, value);
        values.push(...bound);
        return text;
      });
    if (comparisons.length) parts.push(comparisons.length > 1 ? `(${comparisons.join(' AND ')})` : comparisons[0]!);
  }
  return parts.length > 1 ? `(${parts.join(` ${word} `)})` : (parts[0] ?? '');
}

/**
 * Turns a load configuration into one statement: records to one are joined, however deep. Children are not part of
 * it; `level` tells where they are wanted.
 */
export function buildLoadQuery<C extends ModelClass>(
  modelClass: C,
  config: LoadConfig<C>,
  owners?: { foreignKey: string; ids: readonly number[] },
): LoadQuery {
  const counts: Record<string, number> = {};
  const columns: string[] = [];
  const joins: string[] = [];
  const conditions: string[] = [];
  const values: Binding[] = [];
  const order: string[] = [];

  function plan(model: ModelClass, node: AssociatedConfig<ModelClass>): Level {
    const number = (counts[model.table] ?? 0) + 1;
    counts[model.table] = number;
    const heavy = node.fields?.heavy ?? [];
    const level: Level = {
      modelClass: model,
      config: node,
      alias: `${model.table}${number}`,
      offset: columns.length,
      fieldNames: Object.keys(model.fields).filter((name) => {
        const field = model.fields[name]!;
        return field.presenceOf || (field.persist !== false && (!field.heavy || heavy.includes(name as never)));
      }),
      joined: [],
      records: [],
    };
    columns.push(`${level.alias}.rowid`);
    for (const name of level.fieldNames) {
      const { presenceOf } = model.fields[name]!;
      // The length stands in the row's header, so the text itself is not read.
      columns.push(presenceOf ? `octet_length(${level.alias}.${presenceOf}) > 0` : `${level.alias}.${name}`);
    }
    return level;
  }

  const notDeleted = ({ modelClass: { fields }, alias }: Level) =>
    'isDeleted' in fields ? ` AND ${alias}.isDeleted IS NOT 1` : '';

  /** `maybe` holds for everything below an optional association: a join there must not lose the owner. */
  function finish(level: Level, maybe: boolean): void {
    const own: Binding[] = [];
    const { fields } = level.config;
    const condition = fields?.conditions && compileConditions(level, fields.conditions, 'AND', own);
    const entries = fields?.order ? (Array.isArray(fields.order) ? fields.order : [fields.order]) : [];
    for (const entry of entries as Record<string, string>[]) {
      const [first, ...others] = Object.entries(entry);
      if (!first || others.length) throw new Error(`Order by one field at a time: ${JSON.stringify(entry)}`);
      order.push(`${columnOf(level, first[0])} ${first[1].toLowerCase() === 'desc' ? 'DESC' : 'ASC'}`);
    }
    if (condition) {
      conditions.push(condition);
      values.push(...own);
    }
    const wanted = (level.config.associations ?? {}) as Record<string, AssociatedConfig<ModelClass> | undefined>;
    const links = [...linksOf(level.modelClass).values()];
    const unknown = Object.keys(wanted).find((name) => !links.some(({ key }) => key === name));
    if (unknown) throw new Error(`${level.modelClass.modelName} has no association "${unknown}"`);
    for (const link of links) {
      const node = wanted[link.key];
      if (!node || link.many) continue;
      const optional = node.optional === true;
      const child = plan(link.association.model(), node);
      joins.push(
        `${maybe || optional ? 'LEFT JOIN' : 'JOIN'} ${child.modelClass.table} AS ${child.alias}` +
          ` ON ${child.alias}.rowid = ${level.alias}.${link.association.foreignKey}${notDeleted(child)}`,
      );
      level.joined.push({ link, optional, level: child });
      const before = conditions.length;
      finish(child, maybe || optional);
      // A condition on a record that may be missing can only hold where the record is there.
      if ((maybe || optional) && conditions.length > before) conditions.push(...presence(child));
    }
  }

  const top = plan(modelClass, config as AssociatedConfig<ModelClass>);
  finish(top, false);
  if (owners) {
    conditions.push(`${top.alias}.${owners.foreignKey} IN (SELECT value FROM json_each(?))`);
    values.push(owners.ids);
  }
  const where = [...conditions, notDeleted(top).replace(' AND ', '')].filter(Boolean);
  return {
    sql: [
      `SELECT ${columns.join(', ')} FROM ${top.modelClass.table} AS ${top.alias}`,
      ...joins,
      where.length ? `WHERE ${where.join(' AND ')}` : '',
      // The sign keeps the row ids from deciding which index is used.
      `ORDER BY ${[...order, `+${top.alias}.rowid`].join(', ')}`,
    ]
      .filter(Boolean)
      .join('\n'),
    values,
    level: top,
  };
}

/** What must be there for a joined record to count as found. */
function presence(level: Level): string[] {
  return [
    `${level.alias}.rowid IS NOT NULL`,
    ...level.joined.filter(({ optional }) => !optional).flatMap((child) => presence(child.level)),
  ];
}
