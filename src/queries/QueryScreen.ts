import { create } from '../platform/ui/Component';
import { Screen } from '../ui/Screen';
import { SelectionButton } from '../ui/SelectionButton';
import type { Selection, TextSetting } from '../ui/selections';
import './bars.css';

/**
 * The base of the screens that ask the school something, and again whenever the user changes what is asked. One says
 * how it asks and how it shows the answer. An answer that a newer question has overtaken isn't shown. Until there is an
 * answer, the last one stays, with its own title.
 */
export abstract class QueryScreen<Answer> extends Screen {
  static override readonly tag: string = 'query-screen';

  #latest = 0;
  #isReady = false;

  protected abstract load(): Promise<Answer>;
  protected abstract present(answer: Answer): void;

  /** Puts the screen together; what it may be narrowed by is loaded here. */
  protected abstract prepare(): unknown;

  /** The title, for a screen that says there what is asked. */
  protected get heading(): string {
    return this.title;
  }

  protected async refresh(): Promise<void> {
    const question = ++this.#latest;
    const { heading } = this;
    await this.run(async () => {
      const answer = await this.load();
      if (question !== this.#latest || this.isDestroyed) return;
      this.title = heading;
      this.present(answer);
    });
  }

  /** Narrows the question to some records. Where there is but one there is nothing to choose, and nothing to see. */
  protected async offer<R extends { id: number }>(
    selection: Selection<R>,
    setting?: TextSetting,
  ): Promise<SelectionButton<R>> {
    const { records } = await selection.load();
    return create(SelectionButton<R>, {
      selection,
      records,
      setting,
      hidden: records.length < 2,
      onSelect: () => void this.refresh(),
    });
  }

  async #open(): Promise<void> {
    this.#isReady = await this.run(() => this.prepare());
    if (this.#isReady && !this.isDestroyed) await this.refresh();
  }

  protected override initialize(): void {
    super.initialize();
    this.title = this.heading;
    void this.#open();
    // What was done above it may have changed the answer.
    this.whenBack(() => this.#isReady && void this.refresh());
  }
}
