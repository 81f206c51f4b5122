import { Component } from './Component';
import './DockedBar.css';

/** A bar that stays at the edge of its screen or tab while the rest scrolls beneath it. */
export class DockedBar extends Component {
  static override readonly tag: string = 'docked-bar';

  set edge(edge: 'top' | 'bottom') {
    this.dataset.edge = edge;
  }
}
