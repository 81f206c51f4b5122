/** What a tap on a free time can create, with the icon and the text of its button. */
export const ENTRY_TYPES_OPTIONS = [
  { entryType: 'lesson1', iconCls: 'Steering-Wheel', text: ' ' },
  { entryType: 'lesson1.5', iconCls: 'Steering-Wheel', text: 'x1.5' },
  { entryType: 'lesson2', iconCls: 'Steering-Wheel', text: 'x2' },
  { entryType: 'meeting', iconCls: 'Tie', text: ' ' },
  { entryType: 'internalTest', iconCls: 'Road', text: ' ' },
  { entryType: 'testOtherStudents', iconCls: 'Road-2', text: ' ' },
  { entryType: 'test1', iconCls: 'Graduation-Cap', text: ' ' },
  { entryType: 'test2', iconCls: 'Graduation-Cap', text: 'x2' },
  { entryType: 'lecture', iconCls: 'Overtime', text: ' ' },
] as const;

export type NewEntryOption = (typeof ENTRY_TYPES_OPTIONS)[number];
export type NewEntryType = NewEntryOption['entryType'];

/** Lessons and internal tests are always for a student. */
export const needsStudent = (type: NewEntryType): boolean => type === 'internalTest' || type.includes('lesson');
