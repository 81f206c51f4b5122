import type { BusEvent } from '../core/events/event';
import { setFormFieldsFromModel, setModelFieldsFromForm } from '../core/formValues';
import { UserError } from '../core/UserError';
import type { Model } from '../data/Model';
import { validate } from '../data/validation';
import { Person } from '../model/Person';
import { PersonRole } from '../model/PersonRole';
import { Field } from '../platform/ui/fields/Field';
import { findField } from '../platform/ui/fields/Form';
import { alert } from '../platform/ui/messageBox';
import { Screen } from './Screen';

/** A message under the title "שגיאה", or one that is a title itself. */
export type Refusal = string | { title: string };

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

  /** What is wrong with what the fields hold: by the rules of the record's class, if there is nothing more to say. */
  protected validate(): Refusal | undefined | Promise<Refusal | undefined> {
    const failures = this.shown(this.record!).flatMap(({ modelClass }) => {
      const draft = new modelClass();
      setModelFieldsFromForm<Model>(this, draft);
      return validate(draft).filter(({ field }) => findField(this, field));
    });
    for (const field of this.all(Field)) field.invalid = failures.some((failure) => failure.field === field.name);
    return failures.map(({ message }) => message).join('\n') || undefined;
  }

  /** Asks the user what the save needs to know. False when the user thinks better of it. */
  protected prepare(_record: R): boolean | Promise<boolean> {
    return true;
  }

  /** The records whose fields the editor shows: someone's role comes with the person. */
  protected shown(record: R): readonly Model[] {
    if (!(record instanceof PersonRole)) return [record];
    record.person ??= new Person();
    return [record.person, record];
  }

  /** Shows a loaded record. The fields of a new one stay as `build` made them. */
  protected fill(record: R): void | Promise<void> {
    if (!record.phantom) for (const shown of this.shown(record)) setFormFieldsFromModel(shown, this);
  }

  /** Takes the fields over into the record. */
  protected read(record: R): void {
    for (const shown of this.shown(record)) setModelFieldsFromForm<Model>(this, shown, ['id']);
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
      if (!record) throw new UserError('הרשומה כבר אינה קיימת');
      if (record instanceof PersonRole && !record.phantom) await record.fetch('person');
      this.record = record;
      await this.fill(record);
    });
    if (!opened) await this.close();
  }

  /** Saves what the fields hold. False when the user gave up or it went wrong; then nothing is stored. */
  protected async store(record: R): Promise<boolean> {
    if (!(await this.prepare(record))) return false;
    return this.run(async () => {
      this.read(record);
      await this.save(record);
    });
  }

  /** What comes after the save. */
  protected conclude(record: R, isNew: boolean): void | Promise<void> {
    this.complete(this.completion(record, isNew));
  }

  protected override async confirm(): Promise<void> {
    const { record } = this;
    if (!record) return;
    const refusal = await this.validate();
    if (refusal) return typeof refusal === 'string' ? alert('שגיאה', refusal) : alert(refusal.title);
    const isNew = record.phantom;
    if (await this.store(record)) await this.conclude(record, isNew);
  }
}
