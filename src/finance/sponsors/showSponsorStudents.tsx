/*
 * Opens a panel with the students assigned to a sponsor, which can be narrowed to active or
 * inactive ones and sent as a report. The students are loaded once; switching the filter works on
 * that array, and `chosen` feeds both the list on screen and the report.
 */
import { validateEmailFormat } from '../../core/Validation';
import { listAssignedStudents } from '../../managers/assignedStudents';
import { reportsManager } from '../../managers/ReportsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import type { Sponsor } from '../../model/Sponsor';
import { alert, Button, create, Panel, SegmentedButton } from '../../platform/ui';
import { deliver } from '../../ui/deliver';
import { activityChoices } from '../../ui/people';

/** The choices as the report counts them. */
const choices = ['all', 'active', 'inactive'];

/** Shows whom the sponsor pays for, and sends the list by e-mail. */
export async function showSponsorStudents(sponsor: Sponsor): Promise<void> {
  const students = await studentsManager.loadStudentAssignedToSponsor(sponsor.id);
  // `show` is defined further down. The arrow function puts off looking it up until the first
  // toggle, when it exists.
  const state = create(SegmentedButton, { options: activityChoices, pressed: 'all', onToggle: () => show() });
  // With 'all' pressed everyone passes; otherwise `isActive` must equal whether 'active' is
  // pressed, so 'inactive' keeps those with `false`.
  const chosen = () =>
    students.filter(({ isActive }) => state.pressed === 'all' || isActive === (state.pressed === 'active'));
  const list = (
    <div>
      <p class="assigned-students">אין תלמידים המשוייכים לגוף מימון זה</p>
    </div>
  ) as HTMLElement;
  const show = () => list.replaceChildren(listAssignedStudents(chosen()));
  // With no students at all, the panel opens with the notice that is already in `list`.
  if (students.length) show();

  const send = async () => {
    // The teacher's own address is checked before the request is made, and a bad one points the
    // user to the settings.
    if (!validateEmailFormat(settingsManager.getUserSetting('myEmail'))) {
      return alert('שגיאה', 'כתובת האי-מייל לא תקינה. נא לעדכן בהגדרות.');
    }
    // `chosen()` is evaluated at the tap, so the report follows the current filter. The choice
    // goes out as a position: 'inactive' is 2. A name in `activityChoices` that is absent from
    // `choices` would give -1.
    const request = { sponsor, students: chosen(), choice: choices.indexOf(state.pressed) };
    const failure = { title: 'כשלון', message: 'ארעה בעיה בשליחת המסמך' };
    // A falsy answer from the manager is turned into the failure message; any other answer is
    // passed to `deliver` as it is.
    await deliver(async () => (await reportsManager.sendStudentsForSponsor(request)) || failure);
  };
  create(Panel, {
    title: `תלמידי גוף מימון ${sponsor.getFormattedName()}`,
    width: '21.5em',
    height: '30em',
    top: state,
    bottom: <Button text="הדפסת רשימת תלמידים" onTap={send} />,
    children: list,
  }).show();
}
