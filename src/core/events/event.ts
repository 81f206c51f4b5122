/** An announcement on the bus: its identifier, and the fields that its class declares. */
export interface BusEvent {
  readonly eventId: string;
}

export interface EventClass<F extends object = object> {
  new (fields?: Partial<F>): BusEvent & F;
  /** What the bus files listeners under. */
  readonly ID: string;
  readonly fullName: string;
}

interface Declaration<F extends object> {
  /** The identifier, where it isn't "evt" and the event's name. */
  id?: string;
  /** Values of fields that the sender left out. */
  defaults?: () => Partial<F>;
  /** The field with the record itself: senders should name the record by its id alone. */
  discouraged?: keyof F & string;
}

interface Declared<F extends object> extends Declaration<F> {
  /** Carries the type of the fields; never there. */
  readonly fields?: F;
}

/** Declares one event of a catalogue and the types of its fields. */
export const event = <F extends object = object>(declaration: Declaration<F> = {}): Declared<F> => declaration;

type AnyDeclared = Pick<Declared<object>, 'id' | 'defaults' | 'fields'> & { discouraged?: string };

type ClassesOf<D> = { readonly [K in keyof D]: D[K] extends Declared<infer F> ? EventClass<F> : never };

const registry = new Map<string, EventClass>();

/** Makes the event classes of one namespace and registers them under their full names. */
export function declareEvents<D extends Record<string, AnyDeclared>>(namespace: string, declarations: D): ClassesOf<D> {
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
export type FieldsOf<E> = E extends EventClass<infer F> ? Partial<F> : never;
