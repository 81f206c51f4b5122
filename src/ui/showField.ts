import type { Field } from '../platform/ui/fields/Field';
import { Tab, TabPanel } from '../platform/ui/TabPanel';

/** Brings a field before the user's eyes: opens the tabs that it stands in, scrolls there, and gives it the focus. */
export function showField(field: Field): void {
  for (let tab = field.up(Tab); tab; tab = tab.up(Tab)) tab.up(TabPanel)?.activate(tab, { animated: false });
  field.scrollIntoView({ block: 'center' });
  field.focus({ preventScroll: true });
}
