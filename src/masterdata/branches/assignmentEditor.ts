import type { EventClass } from '../../core/events/event';
import type { FieldName, LoadConfig } from '../../data/loadConfig';
import type { Model, ModelClass } from '../../data/Model';
import type { RecordStore } from '../../platform/RecordStore';
import { create, Form } from '../../platform/ui';
import type { ComponentClass } from '../../platform/ui/Component';
import { alert } from '../../platform/ui/messageBox';
import { Screen } from '../../ui/Screen';
import { SelectionFieldSet } from '../../ui/SelectionFieldSet';
import { isAll, type Selection } from '../../ui/selections';

/** That a teacher or a vehicle belongs to a teacher or a branch. One that has ended keeps its row. */
type Link = Model & { isDeleted: number };

/** What is assigned to whom, and where that is kept. */
interface Assignment<R extends { id: number }, C extends ModelClass<Link>> {
  selection: Selection<R>;
  link: C;
  /** The link's fields that name what is assigned, and to whom. */
  assigned: FieldName<C>;
  owner: FieldName<C>;
  /** Answers the links in force. */
  load: (config: LoadConfig<C>) => Promise<RecordStore<InstanceType<C>>>;
  save: (links: RecordStore<InstanceType<C>>) => Promise<void>;
  /** The title until the owner's name is known, and then with it. */
  title: string;
  describe: (ownerId: number) => Promise<string>;
  edited: EventClass;
}

/** The screen that says which of the school's teachers or vehicles belong to the record that it is opened for. */
export function assignmentEditor<R extends { id: number }, C extends ModelClass<Link>>(
  tag: string,
  { selection, link: LinkClass, assigned, owner, load, save, title, describe, edited: Edited }: Assignment<R, C>,
): ComponentClass<Screen> {
  const idOf = (link: Link) => Number(link.get(assigned));

  return class extends Screen {
    static override readonly tag: string = tag;

    readonly #choice = create(SelectionFieldSet<R>, {
      selection,
      showsSingle: true,
      selectedIndices: [],
      disabled: true,
    });
    /** What was assigned when the choice was shown. */
    #shown: readonly number[] = [];

    protected override build(): void {
      this.title = title;
      this.confirmButtonVisible = true;
      this.append(create(Form, { children: this.#choice }));
    }

    protected override initialize(): void {
      super.initialize();
      void this.run(() => this.#load());
    }

    #loadLinks(): Promise<RecordStore<InstanceType<C>>> {
      return load({ fields: { conditions: { [owner]: { equals: this.recordId } } } } as LoadConfig<C>);
    }

    async #load(): Promise<void> {
      const [name, records, links] = await Promise.all([describe(this.recordId), selection.load(), this.#loadLinks()]);
      this.title = name;
      this.#shown = links.records.map(idOf);
      this.#choice.selectedIndices = [...this.#shown];
      this.#choice.store = records;
      this.#choice.disabled = false;
    }

    /** Stores what the user has changed, and answers whether there was anything. Others may have assigned more meanwhile. */
    async #save(): Promise<boolean> {
      const chosen = this.#choice.ids.filter((id) => !isAll([id]));
      const links = await this.#loadLinks();
      const known = links.records.map(idOf);
      for (const link of links)
        if (this.#shown.includes(idOf(link)) && !chosen.includes(idOf(link))) link.isDeleted = 1;
      const added = chosen.filter((id) => !this.#shown.includes(id) && !known.includes(id));
      links.add(...added.map((id) => new LinkClass({ [assigned]: id, [owner]: this.recordId }) as InstanceType<C>));
      if (!links.getCount()) return false;
      await save(links);
      return true;
    }

    protected override async confirm(): Promise<void> {
      if (this.#choice.disabled) return;
      let hasStored = false;
      const isDone = await this.run(async () => {
        hasStored = await this.#save();
      });
      if (!isDone) return;
      this.complete(new Edited());
      if (hasStored) void alert('הצלחה', `שיוך ה${selection.title} התבצע בהצלחה`);
    }
  };
}
