import { Button } from '../Button';
import { create } from '../Component';
import { texts } from '../texts';
import { TextField } from './TextField';

/** Text to search by, with an icon that clears it; `change` comes with every key and for the icon. */
export class SearchField extends TextField {
  static override readonly tag: string = 'search-field';
  protected override readonly control = (
    <input
      type="search"
      enterkeyhint="search"
      autocomplete="off"
      placeholder={texts.search}
      aria-label={texts.search}
    />
  ) as HTMLInputElement;
  readonly #clear = create(Button, {
    icon: 'clear',
    look: 'plain',
    ariaLabel: texts.clear,
    hidden: true,
    onTap: () => {
      this.value = '';
      this.focus();
    },
  });

  /** Marks the text: the next key begins a new search. */
  select(): void {
    this.control.select();
  }

  protected override build(children: Node[]): void {
    this.icon = 'search';
    super.build([this.#clear, ...children]);
    this.on('change', () => {
      this.#clear.hidden = !this.value;
    });
  }
}
