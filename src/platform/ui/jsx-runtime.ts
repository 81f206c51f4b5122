/*
 * Makes real DOM nodes out of JSX, with no virtual tree between: what an expression returns is the
 * node itself, and nothing here updates it later. `jsx` sends a tag name to `createPlain`, a
 * component class to `create`, and calls any other function with its attributes. The `JSX`
 * namespace serves the type checker alone.
 */
import { type Child, Component, type ComponentClass, type Config, create, toNodes } from './Component';

type Attributes = Record<string, unknown> & { children?: Child };
type Type = string | ComponentClass | ((attributes: Attributes) => Node);

/**
 * A tag that isn't listed is made as an HTML element, while the types accept any SVG tag; a
 * further one must be added here.
 */
const SVG = new Set(['svg', 'path', 'circle', 'line', 'rect', 'polyline', 'polygon', 'g', 'text', 'ellipse']);

function createPlain(name: string, { children, ...attributes }: Attributes): Element {
  const element = SVG.has(name)
    ? document.createElementNS('http://www.w3.org/2000/svg', name)
    : document.createElement(name);
  for (const [key, value] of Object.entries(attributes)) {
    // `false` leaves the attribute out, as `aria-sort={false}` does for an unsorted column; 0 and
    // '' are kept.
    if (value === undefined || value === null || value === false) continue;
    if (key === 'style') element.style.cssText = String(value);
    else if (key.startsWith('on')) element.addEventListener(key.slice(2).toLowerCase(), value as EventListener);
    else if (value !== true && !(element instanceof SVGElement) && key in element && typeof value !== 'string') {
      // Numbers and objects reach the element's property as they are, while strings become
      // attributes.
      (element as unknown as Record<string, unknown>)[key] = value;
    } else element.setAttribute(key === 'htmlFor' ? 'for' : key, value === true ? '' : String(value));
  }
  element.append(...toNodes(children));
  return element;
}

/** `<TextField name="city" />` makes the component, `<div />` the element: at once, and once. */
export function jsx(type: Type, attributes: Attributes): Node {
  if (typeof type === 'string') return createPlain(type, attributes);
  // An arrow function has no `prototype`, so it fails this test and is called below.
  if (type.prototype instanceof Component) return create(type as ComponentClass, attributes as Config<Component>);
  return (type as (attributes: Attributes) => Node)(attributes);
}

export const jsxs = jsx;
export const jsxDEV = jsx;

export function Fragment({ children }: { children?: Child }): DocumentFragment {
  const fragment = document.createDocumentFragment();
  fragment.append(...toNodes(children));
  return fragment;
}

type EventHandlers = {
  [K in keyof HTMLElementEventMap as `on${K}`]?: (event: HTMLElementEventMap[K]) => void;
};

export namespace JSX {
  export type Element = Node;
  // With `never` as its parameter, a function of any attributes fits.
  export type ElementType = Type | (new () => Component) | ((attributes: never) => Node);
  export interface ElementChildrenAttribute {
    children: Child;
  }
  /** A component takes its own properties and events. */
  export interface ElementAttributesProperty {
    /**
     * TypeScript reads a class component's attributes from the type of the property named here.
     */
    attributesOf: unknown;
  }
  type PlainAttributes = EventHandlers & { children?: Child; class?: string } & {
    [attribute: string]: unknown;
  };
  export type IntrinsicElements = Record<keyof HTMLElementTagNameMap | keyof SVGElementTagNameMap, PlainAttributes>;
}
