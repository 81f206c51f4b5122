/*
 * Builds a panel that lists the affected students under a question, and turns the button pressed
 * into a boolean. The caller awaits that answer before going on; nothing is recalculated here.
 */
import type { StudentOfAgreement } from '../database/prices/agreements';
import { askInPanel } from '../platform/ui/askInPanel';
import { Button } from '../platform/ui/Button';
import { create } from '../platform/ui/Component';
import { Panel } from '../platform/ui/Panel';
import { listAssignedStudents } from './assignedStudents';
import './confirmRecalculation.css';

/** Shows whose entries will be priced again when an agreement changes, and asks whether to go on. */
export async function confirmRecalculation(
  description: string,
  students: readonly StudentOfAgreement[],
): Promise<boolean> {
  // `answer` settles the promise of askInPanel. The panel can't be closed by itself, so the two
  // buttons are the ways to answer that it offers.
  const makePanel = (answer: (isSure: boolean) => void) =>
    create(Panel, {
      title: `תלמידים המשוייכים להסכם ${description}`,
      width: '21.5em',
      height: '30em',
      closable: false,
      bottom: [
        <Button text="אישור" look="strong" onTap={() => answer(true)} />,
        <Button text="ביטול" onTap={() => answer(false)} />,
      ],
      children: [
        <p class="recalculation-question">
          <strong>רשומות התלמידים הבאים יעברו חישוב רטרואקטיבי:</strong>
          <br />
          נא אשר/י בתחתית המסך
        </p>,
        listAssignedStudents(students),
      ],
    });
  // Should the panel go without an answer, that counts as a refusal.
  return (await askInPanel(makePanel)) ?? false;
}
