import { Tab, TabPanel } from '../../platform/ui';
import type { Screen } from '../../ui/Screen';
import type { TestResult } from './TestResult';

/**
 * Opens the test's tab of an editor, at once where that is wanted. There the title says who was tested. Answers what closes
 * the tab again.
 */
export function openResult(editor: Screen, result: TestResult, who: string | undefined, isWanted: boolean): () => void {
  const [panel, tab] = [editor.get(TabPanel), editor.get(Tab, 'test')];
  const { title } = editor;
  tab.append(result);
  tab.disabled = false;
  const unname = panel.on('activeitemchange', (_panel, active) => {
    editor.title = (active === tab && who) || title;
  });
  if (isWanted) panel.activate(tab, { animated: false });
  return () => {
    panel.activate('basic', { animated: false });
    unname();
    result.remove();
    tab.disabled = true;
  };
}

/** Turns an editor that is open already to what is wanted of it now. */
export function turnTo(editor: Screen, isResultWanted = false): void {
  if (!editor.get(Tab, 'test').disabled) editor.get(TabPanel).activate(isResultWanted ? 'test' : 'basic');
}
