import type { BusEvent } from '../core/events/event';
import { setFormFieldsFromModel, setModelFieldsFromForm } from '../core/formValues';
import type { Model } from '../data/Model';
import { alert } from '../platform/ui/messageBox';
import { Screen } from './Screen';

/**
 * A screen that edits one record: it loads, fills its fields, and on confirmation checks, reads, saves and completes.
 * An editor gives its fields in `build`, named after the record's, and what follows.
 */
export abstract class EditorScreen<R extends Model> extends Screen {
  static override readonly tag: string = 'editor-screen';

  /** What is being edited, once it has been loaded. */
  protected record: R | undefined;

  /** The stored record, or a new one. Nothing where it is no longer there: then the screen says so and closes. */
  protected abstract load(): R | undefined | Promise<R | undefined>;

  protected abstract save(record: R): unknown;

  /** What tells the others that the record is there or has changed. */
  protected abstract completion(record: R, isNew: boolean): BusEvent | undefined;

  /** The first thing that is wrong with what the fields hold. */
  protected validate(): string | undefined | Promise<string | undefined> {
    return undefined;
  }

  /** Shows a loaded record. The fields of a new one stay as `build` made them. */
  protected fill(record: R): void | Promise<void> {
    if (!record.phantom) setFormFieldsFromModel(record, this);
  }

  /** Takes the fields over into the record. */
  protected read(record: R): void {
    setModelFieldsFromForm<Model>(this, record, ['id']);
  }

  protected override initialize(): void {
    super.initialize();
    this.confirmButtonVisible = true;
    void this.open();
  }

  /** Loads the record and shows it. */
  protected async open(): Promise<void> {
    const opened = await this.run(async () => {
      const record = await this.load();
      if (!record) throw new Error('הרשומה כבר אינה קיימת');
      await this.fill(record);
      this.record = record;
    });
    if (!opened) await this.close();
  }

  protected override async confirm(): Promise<void> {
    const { record } = this;
    if (!record) return;
    const message = await this.validate();
    if (message) return alert('שגיאה', message);
    await this.run(async () => {
      const isNew = record.phantom;
      this.read(record);
      await this.save(record);
      this.complete(this.completion(record, isNew));
    });
  }
}
