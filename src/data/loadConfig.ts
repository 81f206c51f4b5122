import type { Association, AssociationKind } from './associations';

type Value = number | string | Date;
type Values = readonly (number | string | Date)[];

/** All of the operators given must hold. A date stands for its whole seconds. */
export interface Operators {
  equals?: Value;
  /** Differs from the value, or from every value of the list. */
  not?: Value | Values;
  larger?: Value;
  between?: readonly [Value, Value];
  containedIn?: Values;
  /** The field's text contains this text. */
  like?: string;
}

export type FieldName<C> = (C extends { fields: infer F } ? keyof F & string : never) | 'id';

export type Conditions<C> = { [K in FieldName<C>]?: Operators } & {
  and?: Conditions<C> | readonly Conditions<C>[];
  or?: Conditions<C> | readonly Conditions<C>[];
};

export type Direction = 'asc' | 'desc' | 'ASC' | 'DESC';
/** One field and its direction; several fields make a list. */
export type Order<C> = { [K in FieldName<C>]?: Direction };

type AssociationsOf<C> = C extends { associations: infer A } ? A : Record<never, never>;
type Target<A> = A extends Association<infer C, AssociationKind> ? C : never;

/**
 * Which records of a class to load, which of their associations with them, how deep, and in which order.
 * Records marked as deleted are left out at every level.
 */
export interface LoadConfig<C> {
  associations?: { [K in keyof AssociationsOf<C>]?: AssociatedConfig<Target<AssociationsOf<C>[K]>> };
  fields?: {
    conditions?: Conditions<C>;
    order?: Order<C> | readonly Order<C>[];
    /** Heavy fields to bring along. */
    heavy?: readonly FieldName<C>[];
  };
}

/** Computed values to fill on a loaded receipt or invoice. */
export interface ComputedValues {
  loadInvoiceNumber?: boolean;
  loadReceiptNumber?: boolean;
  loadVat?: boolean;
}

export interface AssociatedConfig<C> extends LoadConfig<C> {
  /** Keeps owners that lack this record. */
  optional?: boolean;
  custom?: ComputedValues;
}
