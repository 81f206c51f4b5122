import { downloadPdf } from '../core/downloadPdf';
import { chooseNumber } from '../core/Message';
import type { SelectOption } from '../core/selectOptions';
import { files, openFile } from '../platform/phone/files';
import { dial, openAddress } from '../platform/phone/handOff';
import { create } from '../platform/ui/Component';
import { CheckboxField } from '../platform/ui/fields/CheckboxField';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { SelectFieldSet } from '../platform/ui/fields/SelectFieldSet';
import { mask, unmask } from '../platform/ui/Mask';
import { alert, confirm, prompt } from '../platform/ui/messageBox';
import { chooseDateTime } from '../platform/ui/pickers/chooseDateTime';
import { type ChoiceOptions, chooseFromList, chooseOption } from '../platform/ui/pickers/chooseOption';
import type { DateTimeChoice } from '../platform/ui/pickers/DateTimePicker';
import { chooseInPanel } from './chooseInPanel';
import { Manager } from './Manager';
import { networkManager } from './NetworkManager';

export interface SelectionOptions<V> {
  /** What is chosen already. */
  selectedValue?: V | undefined;
  title?: string;
  /** Where the list stands; in the middle otherwise. */
  showBy?: Element | undefined;
  hideOnMaskTap?: boolean;
}

export interface SeveralOptions<R> {
  title: string;
  /** What is ticked at first; 0 stands for all. */
  selectedIndices?: readonly number[];
  labelFn: (record: R) => string;
  /** More style classes of a record's label. */
  labelClsFn?: (record: R) => string;
  labelForAll?: string;
  allowNoneSelected?: boolean;
  hideOnMaskTap?: boolean;
}

/** Locks the screen while something works, and asks the user. A question that is closed answers undefined. */
export class UserInterfaceManager extends Manager {
  /** There is one lock, and it doesn't count: a further call replaces the message. */
  lockUserInput(message?: string, transparent = false, indicator = true, messageCls = ''): void {
    mask(message, { transparent, indicator, textClass: messageCls });
  }

  unlockUserInput(): void {
    unmask();
  }

  /** Resolves when the user has read it. */
  error(title: string, message: string): Promise<void> {
    return alert(title, message);
  }

  notify(title: string, message: string): Promise<void> {
    return alert(title, message);
  }

  confirm(title: string, message: string): Promise<boolean> {
    return confirm(title, message);
  }

  prompt(title: string, message: string, multiLine = false, value = ''): Promise<string | undefined> {
    return prompt(title, message, { multiline: multiLine, value });
  }

  promptUserForSelection<V>(
    data: readonly SelectOption<V>[],
    options: SelectionOptions<V> = {},
  ): Promise<V | undefined> {
    return this.#promptForOption(data, options, chooseFromList);
  }

  /** On phones the list comes on a sheet, which answers 0 when it is confirmed with nothing picked. */
  promptUserForSelectionWithSearchField<V>(
    data: readonly SelectOption<V>[],
    options: SelectionOptions<V | 0> = {},
  ): Promise<V | 0 | undefined> {
    return this.#promptForOption<V | 0>(data, options, (offered, choice) =>
      chooseOption(offered, { ...choice, title: '', searchable: true, unpicked: 0 }),
    );
  }

  async #promptForOption<V>(
    data: readonly SelectOption<V>[],
    { selectedValue, title = '', showBy, hideOnMaskTap = true }: SelectionOptions<V>,
    choose: (data: readonly SelectOption<V>[], choice: ChoiceOptions<V>) => Promise<V | undefined>,
  ): Promise<V | undefined> {
    if (data.length) {
      return choose(data, { selected: selectedValue, title, beside: showBy, closable: hideOnMaskTap });
    }
    console.error('This functionality must get data with "text" and "value", and callback');
    return undefined;
  }

  /** Asks for a date, a time or both, beside an element where one is given. */
  promptUserForDateTime(choice: DateTimeChoice, showBy?: Element): Promise<Date | undefined> {
    return chooseDateTime(choice, showBy);
  }

  /** Answers the places of the labels that are checked. */
  promptUserForMultiCheckbox(
    labels: readonly string[],
    checkedIndices: readonly number[] = [],
    allowNone = true,
  ): Promise<number[] | undefined> {
    const boxes = labels.map((label, index) =>
      create(CheckboxField, { label, labelWidth: '75%', value: checkedIndices.includes(index) }),
    );
    return chooseInPanel({
      content: <FieldSet>{boxes}</FieldSet>,
      getChosen: () => boxes.flatMap(({ checked }, index) => (checked ? index : [])),
      isEnough: (chosen) => allowNone || chosen.length > 0,
      closable: true,
    });
  }

  /** Offers records to tick; answers the ids of those that are, in order, with 0 first where that is all of them. */
  async promptUserToSelect<R extends { id: number }>(
    records: readonly R[],
    { title, allowNoneSelected = true, hideOnMaskTap = false, ...labels }: SeveralOptions<R>,
  ): Promise<number[] | undefined> {
    if (!records.length) return undefined;
    const boxes = create(SelectFieldSet<R>, { title, store: records, ...labels });
    return chooseInPanel({
      content: boxes,
      getChosen: () => boxes.getSelected().map(Number),
      isEnough: (chosen) => allowNoneSelected || chosen.length > 0,
      closable: hideOnMaskTap,
    });
  }

  /** Calls the one number, or the one that the user picks. */
  async handleCallForPhoneNumbers(numbers: readonly string[]): Promise<void> {
    const number = await chooseNumber(numbers);
    if (number) await dial(number);
  }

  viewingUrl(address: string): Promise<boolean> {
    return openAddress(address);
  }

  viewingPDFDocument(base64: string): Promise<boolean> {
    const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
    return openFile(new Blob([bytes], { type: 'application/pdf' }));
  }

  /** Shows a file that the device has, or gets it first; false when that takes a network and there is none. */
  async ViewLocalFileOrDownloadIt(address: string, fileName: string): Promise<boolean> {
    const stored = await files.find(fileName);
    if (!stored && !networkManager.isOnline()) return false;
    await openFile(stored ?? (await downloadPdf(address, fileName)));
    return true;
  }
}

export const userInterfaceManager = new UserInterfaceManager();
