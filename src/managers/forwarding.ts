import { type Database, database } from '../database/Database';

type Operation = (this: Database, ...values: never[]) => unknown;
type OperationName = { [K in keyof Database]: Database[K] extends Operation ? K : never }[keyof Database];

/** The database's operations of these names, as a service offers them. */
export type Forwarded<K extends OperationName> = { [N in K]: OmitThisParameter<Database[N]> };

/** A service's base with those operations of the database that screens ask the service for as they are. */
export function forwarding<M extends object, K extends OperationName>(
  base: abstract new () => M,
  ...names: readonly K[]
): abstract new () => M & Forwarded<K> {
  const operations = database as unknown as Record<string, (...values: unknown[]) => unknown>;
  abstract class Forwarding extends (base as abstract new () => object) {}
  for (const name of names) {
    Object.assign(Forwarding.prototype, { [name]: (...values: unknown[]) => operations[name]!(...values) });
  }
  return Forwarding as abstract new () => M & Forwarded<K>;
}
