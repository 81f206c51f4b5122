/** An announcement on the bus: its identifier, and the fields that its class declares. */
export interface BusEvent {
  readonly eventId: string;
}

/** `F` are the fields that listeners read; `Given` those that a sender says, all but the ones with defaults. */
// biome-ignore lint/suspicious/noExplicitAny: who takes any class doesn't care what its senders say
export interface EventClass<F extends object = object, Given = any> {
  new (...given: object extends Given ? [fields?: Given] : [fields: Given]): BusEvent & F;
  /** What the bus files listeners under. */
  readonly ID: string;
  readonly fullName: string;
}

interface Declaration<F extends object, D extends keyof F> {
  /** The identifier, where it isn't "evt" and the event's name. */
  id?: string;
  /** Values of fields that the sender left out. */
  defaults?: () => Pick<F, D>;
  /** The field with the record itself: senders should name the record by its id alone. */
  discouraged?: keyof F & string;
}

interface Declared<C> {
  id?: string;
  defaults?: () => object;
  discouraged?: string;
  /** Carries the type of the class; never there. */
  readonly type?: C;
}

/** Declares one event of a catalogue, the types of its fields, and which of them have defaults. */
export const event = <F extends object = object, D extends keyof F = never>(
  declaration: Declaration<F, D> = {},
): Declared<EventClass<F, Omit<F, D> & Partial<Pick<F, D>>>> => declaration;

type ClassesOf<D> = { readonly [K in keyof D]: D[K] extends Declared<infer C> ? C : never };

const registry = new Map<string, EventClass>();

/** Makes the event classes of one namespace and registers them under their full names. */
export function declareEvents<D extends Record<string, Declared<unknown>>>(
  namespace: string,
  declarations: D,
): ClassesOf<D> {
  const classes: Record<string, EventClass> = {};
  for (const [name, declaration] of Object.entries(declarations)) {
    const { id = `evt${name}`, defaults, discouraged } = declaration;
    const made = class {
      static readonly ID = id;
      static readonly fullName = `${namespace}.${name}`;
      readonly eventId = id;
      constructor(fields: object = {}) {
        if (discouraged && discouraged in fields) {
          console.warn('Do not send the entry itself, only its ID via the appropriate config field');
        }
        Object.assign(this, defaults?.(), fields);
      }
    };
    classes[name] = made;
    registry.set(made.fullName, made);
  }
  return classes as ClassesOf<D>;
}

/** Finds an event class by its full name. */
export function eventClass(fullName: string): EventClass {
  const found = registry.get(fullName);
  if (!found) throw new Error(`There is no event "${fullName}"`);
  return found;
}

/** The fields that an event of this class carries. */
export type FieldsOf<E> = E extends EventClass<object, infer Given> ? Given : never;
