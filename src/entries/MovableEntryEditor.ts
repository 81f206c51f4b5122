import { controllerEvents } from '../core/events/controllerEvents';
import type { CalendarItem } from '../model/CalendarItem';
import type { Place } from '../model/Place';
import type { StudentKind } from '../model/StudentKind';
import { StudentEntryEditor } from './StudentEntryEditor';

/** For kinds whose items aren't moved: the old one stays as cancelled, and a new one is booked at the new time. */
export abstract class MovableEntryEditor<R extends StudentKind & CalendarItem> extends StudentEntryEditor<R> {
  static override readonly tag: string = 'movable-entry-editor';

  /** The new item, where the user has moved the one that was opened. */
  protected successor: R | undefined;
  #place: Place | undefined;

  protected abstract readonly manager: {
    save(item: R): Promise<unknown>;
    replace(item: R, successor: R): Promise<void>;
  };

  /** A new item with its entry, a reservation. */
  protected abstract reserve(): R;

  protected get isMove(): boolean {
    return this.times.isMoved && this.record?.phantom === false;
  }

  /** A place that was typed is entered even if the user then gives up. */
  protected override async prepare(_item: R): Promise<boolean> {
    this.#place = await this.pickupPlace?.resolve();
    return true;
  }

  protected override read(item: R): void {
    this.successor = this.isMove ? this.reserve() : undefined;
    super.read(this.successor ?? item);
    if (!this.pickupPlace) return;
    for (const one of [item, this.successor]) if (one) one.getStudentEntry().place = this.#place;
  }

  protected override async save(item: R): Promise<void> {
    if (this.successor) await this.manager.replace(item, this.successor);
    else await this.manager.save(item);
  }

  /** The service has told of what is stored. */
  protected override completion(item: R) {
    return this.successor && new controllerEvents.EntryEdited({ entry: item });
  }
}
