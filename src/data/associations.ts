import type { RecordStore } from '../platform/RecordStore';
import type { Model, ModelClass } from './Model';

/** What an association needs of the class at its other end; asking for more would tie the types in a knot. */
export interface AnyModelClass<R extends Model = Model> {
  new (): R;
  readonly table: string;
}

export type AssociationKind = 'belongsTo' | 'hasOne' | 'hasMany';

interface Names {
  /** The property that holds the records, where it differs from the association's key. */
  property?: string;
  /** The name in serialised data, where it is neither the class's name nor the property's. */
  dataName?: string;
  /** The record serves other owners too: it goes into this one's data, but is never saved with it. */
  shared?: true;
}

export interface Association<C = unknown, K extends AssociationKind = AssociationKind> extends Names {
  readonly kind: K;
  /** Asked for late, since two classes may name each other. */
  readonly model: () => C;
  /** The column with the other row's id: in this table for one record, in the other for many. */
  readonly foreignKey: string;
}

/** The owner names a record that lives on its own; saving the owner leaves it alone. */
export const belongsTo = <C extends AnyModelClass>(
  model: () => C,
  foreignKey: string,
  names?: Names,
): Association<C, 'belongsTo'> => ({ kind: 'belongsTo', model, foreignKey, ...names });

/** The owner names a record that is saved with it. */
export const hasOne = <C extends AnyModelClass>(
  model: () => C,
  foreignKey: string,
  names?: Names,
): Association<C, 'hasOne'> => ({ kind: 'hasOne', model, foreignKey, ...names });

/** Records that name their owner. */
export const hasMany = <C extends AnyModelClass>(
  model: () => C,
  foreignKey: string,
  names?: Names,
): Association<C, 'hasMany'> => ({ kind: 'hasMany', model, foreignKey, ...names });

export type Associations = Readonly<Record<string, Association>>;

/** An association as a class's records use it. */
export interface Link {
  /** The key in load configurations: the associated class's name with a small first letter. */
  key: string;
  property: string;
  many: boolean;
  association: Association<ModelClass>;
}

const links = new WeakMap<object, ReadonlyMap<string, Link>>();

/** The associations of a class by property, in order. The first call gives its records their accessors. */
export function linksOf(modelClass: ModelClass): ReadonlyMap<string, Link> {
  const known = links.get(modelClass);
  if (known) return known;
  const made = new Map<string, Link>();
  for (const [key, found] of Object.entries(modelClass.associations ?? {})) {
    const association = found as Association<ModelClass>;
    const property = association.property ?? key;
    made.set(property, { key, property, many: association.kind === 'hasMany', association });
    Object.defineProperty(modelClass.prototype, property, {
      configurable: true,
      get(this: Model) {
        return this.held(property);
      },
      set(this: Model, records: Model | RecordStore<Model> | undefined) {
        this.hold(property, records);
      },
    });
  }
  links.set(modelClass, made);
  return made;
}
