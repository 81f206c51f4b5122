/*
 * Puts up a panel with one button for each entry type on offer and resolves with the type that was
 * tapped, or undefined without a choice.
 */
import { askInPanel } from '../platform/ui/askInPanel';
import { Button } from '../platform/ui/Button';
import { create } from '../platform/ui/Component';
import { Panel } from '../platform/ui/Panel';
import { ENTRY_TYPES_OPTIONS, type NewEntryType } from './newEntryTypes';
import './chooseEntryType.css';

/** Offers what a tap on a free time may create. */
export function chooseEntryType(beside: Element): Promise<NewEntryType | undefined> {
  // `askInPanel` supplies `answer`; the panel only has to call it with a type.
  const makePanel = (answer: (type: NewEntryType) => void) =>
    create(Panel, {
      class: 'calendar-entrytypes',
      ariaLabel: 'סוג הרשומה החדשה',
      children: ENTRY_TYPES_OPTIONS.map(({ entryType, iconCls, name }) => (
        <Button look="plain" icon={iconCls} text={name} onTap={() => answer(entryType)} />
      )),
    });
  return askInPanel(makePanel, beside);
}
