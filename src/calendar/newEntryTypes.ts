/** What a tap on a free time can create: its name, and the icon and text by which the user's settings keep it. */
export const ENTRY_TYPES_OPTIONS = [
  { entryType: 'lesson1', name: 'שיעור', iconCls: 'Steering-Wheel', text: ' ' },
  { entryType: 'lesson1.5', name: 'שיעור 1.5x', iconCls: 'Steering-Wheel', text: 'x1.5' },
  { entryType: 'lesson2', name: 'שיעור 2x', iconCls: 'Steering-Wheel', text: 'x2' },
  { entryType: 'meeting', name: 'פגישה', iconCls: 'Tie', text: ' ' },
  { entryType: 'internalTest', name: 'מבחן פנימי', iconCls: 'Road', text: ' ' },
  { entryType: 'testOtherStudents', name: 'מ.פ לתלמיד לא שלי', iconCls: 'Road-2', text: ' ' },
  { entryType: 'test1', name: 'טסט', iconCls: 'Graduation-Cap', text: ' ' },
  { entryType: 'test2', name: 'טסט 2x', iconCls: 'Graduation-Cap', text: 'x2' },
  { entryType: 'lecture', name: 'הרצאה', iconCls: 'Overtime', text: ' ' },
] as const;

export type NewEntryOption = (typeof ENTRY_TYPES_OPTIONS)[number];
export type NewEntryType = NewEntryOption['entryType'];

/** The type that a text of the user's settings names. */
export function readEntryType(stored: string): NewEntryType {
  const [first] = ENTRY_TYPES_OPTIONS;
  try {
    const { entryType } = JSON.parse(stored) as { entryType: string };
    return (ENTRY_TYPES_OPTIONS.find((option) => option.entryType === entryType) ?? first).entryType;
  } catch {
    return first.entryType;
  }
}

/** A type as the user's settings keep it. */
export function writeEntryType(type: NewEntryType): string {
  const { iconCls, text } = ENTRY_TYPES_OPTIONS.find(({ entryType }) => entryType === type)!;
  return `{"entryType": "${type}","iconCls": "${iconCls}","text": "${text}"}`;
}

/** Lessons and internal tests are always for a student. */
export const needsStudent = (type: NewEntryType): boolean => type === 'internalTest' || type.includes('lesson');
