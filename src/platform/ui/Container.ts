import { Component } from './Component';
import './Container.css';

/** A box that lays its children out in a column, or in a row. `flex` is its own share of the box around it. */
export class Container extends Component {
  static override readonly tag: string = 'container';

  set direction(direction: 'row' | 'column') {
    this.style.flexDirection = direction;
  }
  set flex(share: number | string) {
    this.style.flex = String(share);
  }
  set gap(gap: string) {
    this.style.gap = gap;
  }
  set align(align: 'start' | 'center' | 'end' | 'stretch' | 'baseline') {
    this.style.alignItems = align;
  }
  set justify(justify: 'start' | 'center' | 'end' | 'space-between') {
    this.style.justifyContent = justify;
  }
  set wrap(wrap: boolean) {
    this.style.flexWrap = wrap ? 'wrap' : '';
  }
  /** Whether it scrolls vertically; it may be switched off and on. */
  set scrollable(scrollable: boolean) {
    this.style.overflow = scrollable ? 'hidden auto' : 'hidden';
  }
}
