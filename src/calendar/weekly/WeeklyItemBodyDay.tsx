import { settingsManager } from '../../managers/SettingsManager';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { Component, type ComponentEvents, create } from '../../platform/ui/Component';
import { CarouselItemBodyEntry } from '../CarouselItemBodyEntry';
import { DAY, placeEntries, type Span, spanOf } from './weekGrid';
import './WeeklyItemBodyDay.css';

const COMMENT_LENGTH = 8;

/** A tile has room for a few letters: of the student's name what the settings say, else of the comment. */
function getText(item: CalendarItem): string {
  if (!item.getStudentEntry) return item.getEntry().comment.slice(0, COMMENT_LENGTH);
  const person = item.getStudent?.()?.person;
  if (!person) return '';
  const { firstName, lastName } = person;
  return (
    ['', firstName, lastName, `${firstName} ${lastName}`][settingsManager.getUserSetting('weeklyStudentNameToShow')] ??
    ''
  );
}

/** One day of a week: a tile for each entry, side by side with those that it overlaps. A tap anywhere is a time. */
export class WeeklyItemBodyDay extends Component {
  static override readonly tag: string = 'calendar-weekly-weeklyitembodyday';
  declare readonly events: ComponentEvents & { tap: [minutes: number] };

  #entries: readonly CalendarItem[] = [];
  #shown: Span = { start: 0, finish: DAY };
  /** Used again for other entries; those that are too many are hidden. */
  readonly #tiles: CarouselItemBodyEntry[] = [];

  /** The day's items, ascending by their start. */
  get entries(): readonly CalendarItem[] {
    return this.#entries;
  }

  /** Draws the items between two times of the day, unless all is as it was. `changed` has other values now. */
  showEntries(entries: readonly CalendarItem[], shown: Span, changed?: CalendarItem): void {
    const isSame =
      entries.length === this.#entries.length &&
      entries.every((item, index) => item === this.#entries[index] && item !== changed) &&
      shown.start === this.#shown.start &&
      shown.finish === this.#shown.finish;
    if (isSame) return;
    this.#entries = entries;
    this.#shown = shown;
    this.style.fontSize = `${settingsManager.getUserSetting('weeklyFontSize')}%`;
    while (this.#tiles.length < entries.length) this.#addTile();
    const places = placeEntries(entries.map(spanOf), shown);
    for (const [index, tile] of this.#tiles.entries()) {
      const item = entries[index] ?? null;
      const place = places[index];
      tile.hidden = !item;
      tile.entry = item;
      if (!item || !place) continue;
      tile.lastElementChild!.textContent = getText(item);
      tile.ariaLabel = [item.getTimeTextForCalendar?.(), item.getStudentTextForCalendar?.()].filter(Boolean).join(' ');
      Object.assign(tile.style, {
        top: `${place.top}%`,
        height: `${place.height}%`,
        width: `${place.width}%`,
        right: `${place.right}%`,
        zIndex: place.layer,
      });
    }
  }

  #addTile(): void {
    const tile = create(CarouselItemBodyEntry, { transparentTap: true, role: 'img', children: <span /> });
    this.#tiles.push(tile);
    this.append(tile);
  }

  protected override build(): void {
    this.addEventListener('click', ({ clientY }) => {
      const { top, height } = this.getBoundingClientRect();
      const { start, finish } = this.#shown;
      this.emit('tap', start + ((clientY - top) / height) * (finish - start));
    });
  }
}
