/*
 * Builds one row of cells and reports which column was tapped or held. `build` reads the fields
 * once, so they must be set before it runs. Each cell carries its column's name in `data-column`,
 * by which both `cell` and the press handlers find it.
 */
import { type Child, Component, type ComponentEvents } from '../Component';
import { onPress } from '../press';
import './GeneralCardEntry.css';

/** A row of a card table: cells by the names of their columns, whose order and widths `flexObject` gives. */
export class GeneralCardEntry extends Component {
  static override readonly tag: string = 'general-card-entry';
  declare readonly events: ComponentEvents & { celltap: [column: string]; cellhold: [column: string] };

  /**
   * Shares of the width: `{ name: 2, age: 1 }` gives two thirds and one third. Cells follow the
   * order of the keys, but JavaScript puts whole-number keys first, in rising order.
   */
  flexObject: Readonly<Record<string, number>> = {};
  data: Readonly<Record<string, Child>> = {};
  clsObject: Readonly<Record<string, string>> = {};
  isHeader = false;

  cell(column: string): HTMLElement | undefined {
    return [...this.children].find((cell): cell is HTMLElement => (cell as HTMLElement).dataset.column === column);
  }

  protected override build(): void {
    const columns = Object.entries(this.flexObject);
    this.append(
      ...columns.map(([column, flex], index) => {
        // A sole column is 'first' but not 'last'; the `false` entries are filtered out below.
        const ends = [index === 0 && 'first', index === columns.length - 1 && columns.length > 1 && 'last'];
        const classes = [this.isHeader ? 'header' : 'entry', ...ends, this.clsObject[column]];
        return (
          <div class={classes.filter(Boolean).join(' ')} data-column={column} style={`flex: ${flex} 1 0`}>
            {this.data[column]}
          </div>
        );
      }),
    );
    const tell = (event: 'celltap' | 'cellhold') => (pressed: Event) => {
      const column = (pressed.target as Element).closest<HTMLElement>('[data-column]')?.dataset.column;
      return column !== undefined && this.emit(event, column);
    };
    onPress(this, { tap: tell('celltap'), hold: tell('cellhold') });
  }
}
