import type { PersonRole } from '../model/kinds/PersonRole';
import type { RecordStore } from '../platform/RecordStore';
import type { Column } from '../platform/ui/lists/ColumnList';

interface Used {
  isActive: number;
}

/** Whether someone or something is still the school's, in words. */
export const activityOf = ({ isActive }: Used): string => (isActive ? 'פעיל' : 'לא פעיל');

/** Which of them a list shows. */
export const activityChoices = [
  { name: 'active', text: 'פעיל' },
  { name: 'inactive', text: 'לא פעיל' },
  { name: 'all', text: 'הכל' },
];

/** The columns that lists of people have in common. */
export const nameColumn = (width: string): Column<PersonRole> => ({
  title: 'שם',
  width,
  value: (role) => role.getFormattedName(),
});
export const cellPhoneColumn = (width: string): Column<PersonRole> => ({
  title: 'טלפון',
  width,
  value: ({ person }) => person?.getFormattedCellPhone(),
});
export const activityColumn = (width: string): Column<Used> => ({ title: 'סטטוס', width, value: activityOf });

/** Brings people into the order in which their lists begin: those in use first, then by name. */
export function sortPeople<R extends PersonRole & Partial<Used>>(people: RecordStore<R>): RecordStore<R> {
  const key = (one: R) => `${one.isActive ? 0 : 1}${one.getFormattedName()}`;
  people.sort((a, b) => (key(a) < key(b) ? -1 : Number(key(a) > key(b))));
  return people;
}
