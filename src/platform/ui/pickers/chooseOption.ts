import { isPhone } from '../../phone/device';
import { askInPanel } from '../askInPanel';
import { create } from '../Component';
import { SearchField } from '../fields/SearchField';
import { MenuSelectionPanel } from './MenuSelectionPanel';
import type { Option } from './options';
import { SlotPicker } from './SlotPicker';

export interface ChoiceOptions<V> {
  title?: string;
  /** What is chosen already. */
  selected?: V | undefined;
  searchable?: boolean;
  /** The answer to a confirmation with nothing picked. */
  unpicked?: V;
  /** Where a floating list stands; in the middle otherwise. */
  beside?: Element | undefined;
  closable?: boolean;
  /** The height of a floating list; "fit-content" for as much as it needs. */
  height?: string;
}

/** Lets the user choose one option on a floating list; undefined when none was chosen. */
export function chooseFromList<V>(
  data: readonly Option<V>[],
  { title = '', selected, searchable = false, beside, closable = true, height }: ChoiceOptions<V> = {},
): Promise<V | undefined> {
  const makePanel = (answer: (value: V) => void) => {
    const panel = create(MenuSelectionPanel<V>);
    panel.title = title;
    panel.data = data;
    panel.selected = selected;
    panel.searchable = searchable;
    panel.closable = closable;
    panel.width = isPhone() ? '15em' : '18em';
    panel.height = height ?? (isPhone() ? '19em' : '22em');
    panel.on('select', answer);
    return panel;
  };
  return askInPanel(makePanel, beside);
}

/** Lets the user choose one option on a sheet at the bottom edge. */
export function chooseFromSheet<V>(data: readonly Option<V>[], choice: ChoiceOptions<V> = {}): Promise<V | undefined> {
  const { title = '', selected, searchable = false, unpicked, closable = true } = choice;
  return askInPanel((answer: (value?: V) => void) => {
    const filter = (typed: string) =>
      picker.setOptions(
        'picker',
        data.filter(({ text }) => text.includes(typed)),
      );
    const picker = create(SlotPicker, {
      closable,
      class: searchable ? 'searchable' : '',
      ariaLabel: title,
      middle: searchable ? create(SearchField, { onChange: (_, typed) => filter(typed) }) : title,
      slots: [{ name: 'picker', title, options: data, value: selected }],
      onChange: ({ picker: value }) => answer((value as V | undefined) ?? unpicked),
    });
    return picker;
  });
}

/** Lets the user choose one option: on a sheet on phones, on a floating list elsewhere. */
export function chooseOption<V>(data: readonly Option<V>[], choice: ChoiceOptions<V> = {}): Promise<V | undefined> {
  return isPhone() ? chooseFromSheet(data, choice) : chooseFromList(data, choice);
}
