import type { BusEvent } from '../core/events/event';
import { UserError } from '../core/UserError';
import { Entry } from '../model/Entry';
import type { EntryItem } from '../model/kinds/EntryItem';
import { type Child, create, Form, Tab, TabPanel, TextAreaField, type TextField } from '../platform/ui';
import { EditorScreen } from '../ui/EditorScreen';
import type { Refusal } from '../ui/refuse';
import { TeacherAndVehicle } from './TeacherAndVehicle';
import { TimeFields } from './TimeFields';

/** The base of the editors of calendar items. An editor arranges its fields in `buildFields`. */
export abstract class EntryEditor<R extends EntryItem> extends EditorScreen<R> {
  static override readonly tag: string = 'entry-editor';

  /** For a new item: when it is, and how many minutes it lasts. */
  entryDateAndTime: Date | undefined;
  duration = 0;
  /** Another time of the day, to which the item moves without a further tap; then the editor closes, moved or not. */
  moveTo: Date | undefined;

  protected readonly times: TimeFields = create(TimeFields);
  protected readonly comment: TextField = create(TextAreaField, {
    name: 'comment',
    label: 'הערה',
    placeholder: 'הוסף הערה',
  });

  /** Whether there are tabs: `buildFields` fills the first, the second is the tests' own. */
  protected readonly hasTabs: boolean = true;

  protected abstract buildFields(): Child;

  protected override build(): void {
    if (!this.hasTabs) {
      this.append(<Form>{this.buildFields()}</Form>);
      return;
    }
    this.append(
      <TabPanel>
        <Tab name="basic" title="בסיסי" icon="Info">
          <Form>{this.buildFields()}</Form>
        </Tab>
        <Tab name="test" title="טסט" icon="Graduation-Cap" disabled />
      </TabPanel>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    this.whenBack(() => void this.run(() => this.offerAnew(), { mask: false }));
  }

  /** Offers what was entered while another screen stood above this one. */
  protected offerAnew(): unknown {
    return this.down(TeacherAndVehicle)?.offerAnew();
  }

  protected override async isCurrent(item: R): Promise<boolean> {
    const stored = await this.load();
    if (!stored) return false;
    if (this.isChanged(item, stored) && !(await this.followChange(item, stored))) {
      throw new UserError('הרשומה בוטלה בינתיים');
    }
    return true;
  }

  /** Whether the item was done or cancelled meanwhile, elsewhere or by itself. */
  protected isChanged(item: R, stored: R): boolean {
    return stored.getEntry().status !== item.getEntry().status;
  }

  /** Answers whether what was entered here still holds. */
  protected followChange(item: R, stored: R): boolean | Promise<boolean> {
    const { status } = stored.getEntry();
    if (status !== Entry.STATUS_COMPLETE) return false;
    item.getEntry().learn({ status });
    return true;
  }

  protected override async open(): Promise<void> {
    await super.open();
    if (!this.record || !this.moveTo) return;
    this.times.chooseStart(this.moveTo);
    await this.act(() => this.times.isMoved && this.confirm());
    await this.close();
  }

  /** What else has been changed here isn't stored unasked. */
  override askedAgain({ moveTo }: { moveTo?: Date }): void {
    if (moveTo) this.times.chooseStart(moveTo);
  }

  protected override fill(item: R): void | Promise<void> {
    const entry = item.getEntry();
    this.times.setTime(item.phantom ? (this.entryDateAndTime ?? new Date()) : entry, this.duration);
    this.comment.value = entry.comment;
  }

  protected override validate(): Refusal | undefined | Promise<Refusal | undefined> {
    return this.times.minutes === null ? 'משך לא יכול להיות ריק' : undefined;
  }

  protected override read(item: R): void {
    const entry = item.getEntry();
    entry.setStartDate(this.times.start);
    entry.setFinishDate(this.times.end);
    entry.comment = this.comment.value;
  }

  /** The service has told of what is stored. */
  protected override completion(_item: R, _isNew: boolean): BusEvent | undefined {
    return undefined;
  }
}
