import { controllerEvents } from '../core/events/controllerEvents';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import type { StudentKind } from '../model/kinds/StudentKind';
import { StudentEntryEditor } from './StudentEntryEditor';

/** For kinds whose items aren't moved: the old one stays as cancelled, and a new one is booked at the new time. */
export abstract class MovableEntryEditor<R extends StudentKind & CalendarItem> extends StudentEntryEditor<R> {
  static override readonly tag: string = 'movable-entry-editor';

  /** The new item, where the user has moved the one that was opened. */
  protected successor: R | undefined;

  protected abstract readonly manager: { replace(item: R, successor: R): Promise<void> };

  /** A new item with its entry, a reservation. */
  protected abstract reserve(): R;

  protected get isMove(): boolean {
    return this.times.isMoved && this.record?.phantom === false;
  }

  protected override read(item: R): void {
    this.successor = this.isMove ? this.reserve() : undefined;
    super.read(this.successor ?? item);
    if (this.successor && this.pickupPlace) item.getStudentEntry().place = this.pickupPlace.place;
  }

  protected override async save(item: R): Promise<void> {
    if (this.successor) await this.manager.replace(item, this.successor);
    else await super.save(item);
  }

  protected override completion(item: R) {
    return this.successor && new controllerEvents.EntryEdited({ entry: item });
  }
}
