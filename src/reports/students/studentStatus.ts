import { create } from '../../platform/ui/Component';
import { RadioFieldSet } from '../../platform/ui/fields/RadioFieldSet';

const statuses = [
  { value: 2, text: 'כל התלמידים שלא עברו טסט' },
  { value: 1, text: 'לא פעילים שלא עברו טסט' },
  { value: 0, text: 'פעילים שלא עברו טסט' },
];

/** Which of those who haven't passed a test a report is about. */
export const pickStudentStatus = () => create(RadioFieldSet<number>, { options: statuses, value: 0 });
