/** Something to choose: what it is called, what it stands for, and more style classes for it. */
export interface Option<V = unknown> {
  text: string;
  value: V;
  class?: string;
}
