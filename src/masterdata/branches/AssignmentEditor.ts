import type { EventClass } from '../../core/events/event';
import type { Model } from '../../data/Model';
import type { RecordStore } from '../../platform/RecordStore';
import { create, Form } from '../../platform/ui';
import { alert } from '../../platform/ui/messageBox';
import { Screen } from '../../ui/Screen';
import { SelectionFieldSet } from '../../ui/SelectionFieldSet';
import { isAll, type Selection } from '../../ui/selections';

/** That a teacher or a vehicle belongs to a teacher or a branch. One that has ended keeps its row. */
type Link = Model & { isDeleted: number };

/** Which of the school's teachers or vehicles belong to the record that the screen was opened for. */
export abstract class AssignmentEditor<R extends { id: number }, L extends Link> extends Screen {
  static override readonly tag: string = 'assignment-editor';

  /** What there is to assign. */
  protected abstract readonly selection: Selection<R>;
  /** The field of a link that names what it assigns. */
  protected abstract readonly assigned: keyof L;
  /** Fired when all is stored. */
  protected abstract readonly edited: EventClass;

  /** The title until the owner's name is known, and then with it. */
  protected abstract readonly heading: string;
  protected abstract describe(): Promise<string>;
  /** The links in force. */
  protected abstract loadLinks(): Promise<RecordStore<L>>;
  protected abstract makeLink(id: number): L;
  protected abstract saveLinks(links: RecordStore<L>): Promise<void>;

  readonly #choice = create(SelectionFieldSet<R>, { showsSingle: true, selectedIndices: [], disabled: true });

  #idsOf(links: RecordStore<L>): number[] {
    return links.records.map((link) => Number(link[this.assigned]));
  }

  protected override build(): void {
    this.title = this.heading;
    this.confirmButtonVisible = true;
    this.#choice.selection = this.selection;
    this.append(create(Form, { children: this.#choice }));
  }

  protected override initialize(): void {
    super.initialize();
    void this.run(() => this.#load());
  }

  async #load(): Promise<void> {
    const [title, records, links] = await Promise.all([this.describe(), this.selection.load(), this.loadLinks()]);
    this.title = title;
    this.#choice.selectedIndices = this.#idsOf(links);
    this.#choice.store = records;
    this.#choice.disabled = false;
  }

  /** Answers whether there was anything to store. */
  async #save(): Promise<boolean> {
    const chosen = this.#choice.ids.filter((id) => !isAll([id]));
    const links = await this.loadLinks();
    const known = this.#idsOf(links);
    for (const [index, link] of links.records.entries()) if (!chosen.includes(known[index]!)) link.isDeleted = 1;
    links.add(...chosen.filter((id) => !known.includes(id)).map((id) => this.makeLink(id)));
    if (!links.getCount()) return false;
    await this.saveLinks(links);
    return true;
  }

  protected override async confirm(): Promise<void> {
    if (this.#choice.disabled) return;
    let hasStored = false;
    const isDone = await this.run(async () => {
      hasStored = await this.#save();
    });
    if (!isDone) return;
    this.complete(new this.edited());
    if (hasStored) void alert('הצלחה', `שיוך ה${this.selection.title} התבצע בהצלחה`);
  }
}
