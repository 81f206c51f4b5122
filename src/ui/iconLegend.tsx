/*
 * Shows a panel that explains icons by listing each beside its meaning, under one heading per
 * section. The content is a constant table, and every call of the exported function builds a new
 * panel from it, so nothing is kept between calls.
 */
import { create } from '../platform/ui/Component';
import { icon } from '../platform/ui/icons';
import { Panel } from '../platform/ui/Panel';
import './iconLegend.css';

/**
 * Headings and lines appear in the order written here. The lines are pairs, not an object keyed by
 * icon, so an icon may mean different things in different sections: 'Steering-Wheel' is a lesson
 * in the first and the number of lessons in the second.
 */
const sections: Readonly<Record<string, readonly [icon: string, meaning: string][]>> = {
  'סמלי היומן': [
    ['Steering-Wheel', 'שיעור'],
    ['Road', 'מבחן פנימי'],
    ['Report-Card', 'תאוריה'],
    ['Graduation-Cap', 'טסט'],
    ['Tie', 'פגישה'],
    ['Timezone--10-2', 'הנחה'],
    ['Money-Bag', 'חיוב'],
    ['Driver', 'שם תלמיד'],
    ['Car', 'רכב'],
    ['Shekel', 'סכום לתשלום'],
    ['Comments', 'הערה'],
    ['Location', 'מקום איסוף'],
    ['Administrator', 'נושא פגישה'],
    ['Glasses', 'משקפיים'],
  ],
  'סמלי התלמיד': [
    ['Contact-Card', 'תעודת זהות'],
    ['scales', 'יתרה'],
    ['Steering-Wheel', 'מס. שיעורים'],
    ['Graduation-Cap', 'מס. טסטים'],
    ['Classroom', 'מורה'],
    ['Handshake', 'הסכם'],
    ['Identity-Theft', 'סוג רשיון'],
    ['Car', 'רכב'],
    ['Steering-Wheel-With-Calendar', 'תאריך שיעור אחרון'],
    ['Graduation-Cap-With-Calendar', 'תאריך טסט אחרון'],
    ['Report-Card', 'פג תוקף תאוריה'],
    ['Iris-Scan', 'פג תוקף עיניים'],
    ['Customs-Officer', 'פג תוקף מ. רישוי'],
    ['Bench-Press', 'פג תוקף בדיקה רפואית'],
    ['Diploma-1', 'תאריך תעודת יושר'],
    ['Stethoscope', 'תאריך מכון רפואי'],
    ['Book', 'מספר קורס עיוני'],
    ['Book-With-Calendar', 'תאריך קורס עיוני'],
  ],
};

/** Tells what the icons of the calendar and of the student's details mean. */
export function showIconLegend(): void {
  // The JSX children are built before the panel is shown.
  create(Panel, {
    title: 'מקרא סמלים',
    class: 'icon-legend',
    width: '14em',
    height: '80%',
    children: Object.entries(sections).map(([title, icons]) => (
      <section>
        <h3>{title}</h3>
        <ul>
          {icons.map(([name, meaning]) => (
            <li>
              {icon(name)}
              {meaning}
            </li>
          ))}
        </ul>
      </section>
    )),
  }).show();
}
