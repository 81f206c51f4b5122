import type { BusEvent } from '../core/events/event';
import { setFormFieldsFromModel, setModelFieldsFromForm } from '../core/formValues';
import { UserError } from '../core/UserError';
import type { Model } from '../data/Model';
import { validate } from '../data/validation';
import { database } from '../database/Database';
import { Field } from '../platform/ui/fields/Field';
import { findField, getFieldValue } from '../platform/ui/fields/Form';
import { type Deletion, deleteRecord } from './deleteRecord';
import { type Refusal, refuse } from './refuse';
import { Screen } from './Screen';

const GONE = 'הרשומה כבר אינה קיימת';

/**
 * A screen that edits one record: it loads, fills its fields, and on confirmation checks, reads, saves and completes.
 * An editor gives its fields in `build`, named after the record's, and what follows.
 */
export abstract class EditorScreen<R extends Model> extends Screen {
  static override readonly tag: string = 'editor-screen';

  /** What is being edited, once it has been loaded. */
  protected record: R | undefined;

  /** The stored record to edit, 0 for a new one. That becomes the stored one when it is saved and the editor stays open. */
  override get recordId(): number {
    return this.record && !this.record.phantom ? this.record.id : super.recordId;
  }
  override set recordId(id: number) {
    super.recordId = id;
  }

  /** The stored record, or a new one. Nothing where it is no longer there: then the screen says so and closes. */
  protected abstract load(): R | undefined | Promise<R | undefined>;

  protected abstract save(record: R): unknown;

  /** What tells the others that the record is there or has changed. */
  protected abstract completion(record: R, isNew: boolean): BusEvent | undefined;

  /** How the record is deleted, with what the others are told then. Gives the screen its trash button. */
  protected deletion?(record: R): Deletion & { event?: BusEvent };

  /** The records whose fields the editor shows. */
  protected shown(record: R): readonly Model[] {
    return [record];
  }

  /** What is wrong with what the fields hold: by the rules of the records' classes, if there is nothing more to say. */
  protected validate(): Refusal | undefined | Promise<Refusal | undefined> {
    const failures = this.shown(this.record!).flatMap(({ modelClass }) => {
      const draft = new modelClass();
      setModelFieldsFromForm<Model>(this, draft);
      return validate(draft).filter(({ field }) => findField(this, field));
    });
    if (!failures.length) return undefined;
    for (const { field } of failures) findField(this, field)!.invalid = true;
    return { message: failures.map(({ message }) => message).join('\n'), field: failures[0]!.field };
  }

  /** The refusal, if the field of that name is empty. */
  protected lacks(name: string, refusal: string | { title: string }): Refusal | undefined {
    const value = getFieldValue(this, name);
    if (value !== null && value !== '') return undefined;
    return this.about(name, refusal);
  }

  /** A refusal that leads to a field. */
  protected about(field: string | Field, refusal: string | { title: string }): Refusal {
    return typeof refusal === 'string' ? { message: refusal, field } : { ...refusal, field };
  }

  /** Whether a stored record is still what was opened. */
  protected async isCurrent(_record: R): Promise<boolean> {
    return (await this.load()) !== undefined;
  }

  /** Whom and what the record is for, by what they are called. One that is deleted meanwhile can't get it any more. */
  protected get owners(): Readonly<Record<string, Model | null | undefined>> {
    return {};
  }

  /** Whom and what a stored record was for when it was opened: it stays theirs, whatever has become of them. */
  #kept: readonly (Model | null | undefined)[] = [];

  async #refuseLost(): Promise<void> {
    for (const [name, owner] of Object.entries(this.owners)) {
      if (!owner || owner.phantom || this.#kept.some((one) => one?.equals(owner))) continue;
      if (!(await database.loadRecordByIdAndConfig(owner.id, owner.modelClass)))
        throw new UserError(`${GONE}: ${name}`);
    }
  }

  /** Asks the user what the save needs to know. False when the user thinks better of it. */
  protected prepare(_record: R): boolean | Promise<boolean> {
    return true;
  }

  /** Shows a loaded record. The fields of a new one stay as `build` made them. */
  protected fill(record: R): void | Promise<void> {
    if (!record.phantom) for (const shown of this.shown(record)) setFormFieldsFromModel(shown, this);
  }

  /** The names of fields that the editor takes over by itself. */
  protected readonly ownFields: readonly string[] = [];

  /** Takes the fields over into the record. */
  protected read(record: R): void {
    const shown = this.shown(record);
    if (import.meta.env.DEV) this.#checkNames(shown);
    for (const one of shown) setModelFieldsFromForm<Model>(this, one, ['id']);
  }

  /** A field that no record knows would look as if it were stored. */
  #checkNames(shown: readonly Model[]): void {
    const known = new Set([...this.ownFields, ...shown.flatMap(({ modelClass }) => Object.keys(modelClass.fields))]);
    const lost = this.all(Field).find(({ name }) => name && !known.has(name));
    if (lost) throw new Error(`Nothing takes over the field "${lost.name}"`);
  }

  protected override initialize(): void {
    super.initialize();
    this.confirmButtonVisible = true;
    this.trashButtonVisible ||= this.deletion !== undefined;
    void this.open();
  }

  /** Loads the record and shows it. */
  protected async open(): Promise<void> {
    const opened = await this.run(async () => {
      const record = await this.load();
      if (!record) throw new UserError(GONE);
      this.record = record;
      await this.fill(record);
      if (!record.phantom) this.#kept = Object.values(this.owners);
    });
    if (!opened) await this.close();
  }

  /**
   * Saves what the fields hold. False when the user gave up or it went wrong; then nothing is stored, and the record,
   * which others may show too, is as it was.
   */
  protected async store(record: R): Promise<boolean> {
    // What another screen has deleted meanwhile would take the changes, and nobody would ever see them.
    if (!record.phantom && !(await this.isCurrent(record))) throw new UserError(GONE);
    await this.#refuseLost();
    if (!(await this.prepare(record))) return false;
    const before = this.shown(record).map((one) => [one, one.getData()] as const);
    const isStored = await this.run(async () => {
      this.read(record);
      await this.save(record);
    });
    // A signature that wasn't loaded is to be absent again, so that saves leave it alone.
    if (!isStored) for (const [one, data] of before) Object.assign(one, data);
    return isStored;
  }

  /** What comes after the save. */
  protected conclude(record: R, isNew: boolean): void | Promise<void> {
    this.complete(this.completion(record, isNew));
  }

  protected override async confirm(): Promise<void> {
    const { record } = this;
    if (!record) return;
    for (const field of this.all(Field)) field.invalid = false;
    const refusal = await this.validate();
    if (refusal) return refuse(this, refusal);
    const isNew = record.phantom;
    if (await this.store(record)) await this.conclude(record, isNew);
  }

  protected override async trash(): Promise<void> {
    const { record } = this;
    const deletion = record && this.deletion?.(record);
    if (deletion && (await deleteRecord(record, deletion))) this.complete(deletion.event);
  }
}
