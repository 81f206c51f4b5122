import type { StudentOfAgreement } from '../database/agreements';
import { Person } from '../model/Person';
import { Button } from '../platform/ui/Button';
import { create } from '../platform/ui/Component';
import { Panel } from '../platform/ui/Panel';
import './confirmRecalculation.css';

/** Shows whose entries will be priced again when an agreement changes, and asks whether to go on. */
export function confirmRecalculation(description: string, students: readonly StudentOfAgreement[]): Promise<boolean> {
  return new Promise((resolve) => {
    let confirmed = false;
    const answer = (text: string, value: boolean) => (
      <Button
        text={text}
        look={value ? 'strong' : 'soft'}
        onTap={() => {
          confirmed = value;
          void panel.hide();
        }}
      />
    );
    const panel = create(Panel, {
      title: `תלמידים המשוייכים להסכם ${description}`,
      width: '21.5em',
      height: '30em',
      closable: false,
      bottom: [answer('אישור', true), answer('ביטול', false)],
      onHide: () => resolve(confirmed),
      children: [
        <p class="recalculation-question">
          <strong>רשומות התלמידים הבאים יעברו חישוב רטרואקטיבי:</strong>
          <br />
          נא אשר/י בתחתית המסך
        </p>,
        <ul class="recalculation-students">
          {students.map(({ idNum, isActive, firstName, nickName, lastName }) => (
            <li class={isActive ? 'active' : 'inactive'}>
              {`${idNum}   ${new Person({ firstName, nickName, lastName }).getFormattedName()}`}
            </li>
          ))}
        </ul>,
      ],
    });
    panel.show();
  });
}
