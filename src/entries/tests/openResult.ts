import { Tab, TabPanel } from '../../platform/ui';
import type { Screen } from '../../ui/Screen';
import type { TestResult } from './TestResult';

/** Opens the test's tab of an editor, at once where that is wanted. There the title says who was tested. */
export function openResult(editor: Screen, result: TestResult, who: string | undefined, isWanted: boolean): void {
  const [panel, tab] = [editor.get(TabPanel), editor.get(Tab, 'test')];
  const { title } = editor;
  tab.append(result);
  tab.disabled = false;
  panel.on('activeitemchange', (_panel, active) => {
    editor.title = (active === tab && who) || title;
  });
  if (isWanted) panel.activate(tab, { animated: false });
}

/** Takes the result out of an editor whose test doesn't count as held any more. */
export function closeResult(editor: Screen): void {
  const tab = editor.get(Tab, 'test');
  editor.get(TabPanel).activate('basic', { animated: false });
  tab.replaceChildren();
  tab.disabled = true;
}

/** Turns an editor that is open already to what is wanted of it now. */
export function turnTo(editor: Screen, isResultWanted = false): void {
  if (!editor.get(Tab, 'test').disabled) editor.get(TabPanel).activate(isResultWanted ? 'test' : 'basic');
}
