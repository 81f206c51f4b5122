import './base.css';

export type Child = Node | string | number | false | null | undefined | readonly Child[];

/** The events of a component by name, with what their listeners are given. */
export interface ComponentEvents {
  /** Comes once, before the component leaves for good. */
  destroy: [];
  show: [];
  hide: [];
}

type Listener = (...args: never[]) => void;

const constructors = new Map<string, number>();

/** The element name of a component class; one without a `tag` of its own gets its parent's with a number. */
function register(type: ComponentClass): string {
  const tag = type.tag;
  const number = constructors.get(tag) ?? 0;
  constructors.set(tag, number + 1);
  const name = `tmx-${tag}${number ? `-${number}` : ''}`;
  customElements.define(name, type);
  return name;
}

export interface ComponentClass<T extends Component = Component> {
  new (): T;
  readonly tag: string;
}

/** A class to look components up by, which may be abstract. */
export type ComponentKind<T extends Component> = (abstract new () => T) & { readonly tag: string };

/**
 * The base of everything on the screen: an element in the page's own tree. `create` makes one, sets its properties,
 * and then lets it `build` its content, so a property's setter may come before the content but never before the
 * constructor has ended. Look-ups go by class and find subclasses too.
 */
export class Component extends HTMLElement {
  /** Names the element, and its style class; subclasses carry the classes of their parents as well. */
  static readonly tag: string = 'component';

  /** The type of this component's events; subclasses declare theirs. */
  declare readonly events: ComponentEvents;

  /** The type of what markup may set. */
  declare readonly attributesOf: Config<this>;

  name = '';
  #listeners: Map<PropertyKey, Set<Listener>> | undefined;
  #cleanups: (() => void)[] = [];
  #destroyed = false;

  get isDestroyed(): boolean {
    return this.#destroyed;
  }

  /** Puts the content together, once. Children that the creator gave come in here. */
  protected build(children: Node[]): void {
    this.append(...children);
  }

  /** Runs once after the component has been built; the place for wiring. */
  protected initialize(): void {}

  /** @internal Called by `create` alone. */
  finish(children: Node[]): void {
    for (let type = this.constructor as ComponentClass; type.tag !== 'component'; type = Object.getPrototypeOf(type)) {
      this.classList.add(type.tag);
    }
    this.build(children);
    this.initialize();
  }

  on<K extends keyof this['events']>(name: K, listener: (...args: Arguments<this['events'][K]>) => void): () => void {
    this.#listeners ??= new Map();
    const listeners = this.#listeners.get(name) ?? new Set();
    this.#listeners.set(name, listeners);
    listeners.add(listener as Listener);
    return () => listeners.delete(listener as Listener);
  }

  /** Answers whether anyone has taken the event; a listener that answers false hasn't. */
  emit<K extends keyof this['events']>(name: K, ...args: this['events'][K] & readonly unknown[]): boolean {
    return this.#tell(name, args);
  }

  #tell(name: PropertyKey, args: readonly unknown[] = []): boolean {
    let isTaken = false;
    for (const listener of [...(this.#listeners?.get(name) ?? [])]) {
      if ((listener as (...args: unknown[]) => unknown)(...args) !== false) isTaken = true;
    }
    return isTaken;
  }

  /** Whether anyone listens to an event. */
  hears(name: keyof this['events']): boolean {
    return Boolean(this.#listeners?.get(name)?.size);
  }

  /** The first component of a class below this one, by name where one is given. */
  down<T extends Component>(type: ComponentKind<T>, name?: string): T | undefined {
    return this.all(type).find((found) => name === undefined || found.name === name);
  }

  /** As `down`, for what must be there. */
  get<T extends Component>(type: ComponentKind<T>, name?: string): T {
    const found = this.down(type, name);
    if (!found) throw new Error(`No ${type.tag} "${name ?? ''}" in ${this.localName}`);
    return found;
  }

  all<T extends Component>(type: ComponentKind<T>): T[] {
    return [...this.querySelectorAll<HTMLElement>(`.${type.tag}`)].filter((found): found is T => found instanceof type);
  }

  up<T extends Component>(type: ComponentKind<T>): T | undefined {
    for (let parent = this.parentElement; parent; parent = parent.parentElement) {
      if (parent instanceof type) return parent;
    }
    return undefined;
  }

  show(): void {
    if (!this.hidden) return;
    this.hidden = false;
    this.#tell('show');
  }

  hide(): void {
    if (this.hidden) return;
    this.hidden = true;
    this.#tell('hide');
  }

  /** Runs `act` whenever this is seen again after something has covered it; of a view also on another day. */
  whenBack(act: () => void): void {
    const stop = this.on('show', () => {
      stop();
      this.on('show', act);
    });
  }

  /** Runs `cleanup` when this component is destroyed: timers, subscriptions, floating things. */
  whenDestroyed(cleanup: () => void): void {
    if (this.#destroyed) cleanup();
    else this.#cleanups.push(cleanup);
  }

  /** Takes the component and everything below it away for good. */
  destroy(): void {
    if (this.#destroyed) return;
    this.#destroyed = true;
    this.#tell('destroy');
    for (const child of this.querySelectorAll<HTMLElement>('.component')) {
      if (child instanceof Component) child.destroy();
    }
    for (const cleanup of this.#cleanups.splice(0)) cleanup();
    this.#listeners = undefined;
    // What lies in a component that goes too stays in it: an answer that comes late still finds its field.
    const owner = this.parentElement?.closest('.component');
    if (!(owner instanceof Component && owner.isDestroyed)) this.remove();
  }
}

type Arguments<T> = T extends readonly unknown[] ? T : never;

type Writable<T> = {
  [K in keyof T as K extends keyof Component ? never : T[K] extends (...args: never[]) => unknown ? never : K]?: T[K];
};
/** A method's parameters may be narrowed, so a field of texts is still a field. */
type Handler<A extends readonly unknown[]> = { handle(...args: A): void }['handle'];
type Handlers<E> = {
  [K in keyof E & string as `on${Capitalize<K>}`]?: Handler<Arguments<E[K]>>;
};

/** What a component can be given when it is made: its own properties, a handler for each event, and a few of every element's. */
export type Config<T extends Component> = Writable<T> &
  Handlers<T['events']> & {
    name?: string;
    id?: string;
    title?: string;
    class?: string;
    hidden?: boolean;
    role?: string;
    style?: string;
    ariaLabel?: string;
    children?: Child;
  };

/** Text becomes text nodes, never markup. */
export function toNodes(children: Child): Node[] {
  if (children === null || children === undefined || children === false || children === '') return [];
  if (Array.isArray(children)) return children.flatMap(toNodes);
  if (children instanceof DocumentFragment) return [...children.childNodes];
  return [children instanceof Node ? children : document.createTextNode(String(children))];
}

const EVENT = /^on[A-Z]/;

export function create<T extends Component>(type: ComponentClass<T>, config: NoInfer<Config<T>> = {}): T {
  if (!customElements.getName(type)) register(type);
  const component = new type();
  const { children, class: classes, style, ...properties } = config as Config<Component> & Record<string, unknown>;
  component.classList.add('component');
  if (classes) component.className += ` ${classes}`;
  if (style) component.style.cssText = style;
  for (const [key, value] of Object.entries(properties)) {
    if (value === undefined) continue;
    if (EVENT.test(key) && !(key in component)) {
      component.on((key[2]!.toLowerCase() + key.slice(3)) as never, value as never);
    } else {
      (component as unknown as Record<string, unknown>)[key] = value;
    }
  }
  component.finish(toNodes(children));
  return component;
}
