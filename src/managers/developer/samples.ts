/** People and remarks of a school that is none. */
export const firstNames = ['נועה', 'איתי', 'מאיה', 'דניאל', 'תמר', 'יונתן', 'שירה'];
export const lastNames = ['לוי', 'כהן', 'מזרחי', 'פרץ', 'ביטון', 'אברהם', 'גולן'];
export const nickNames = ['נוני', 'איתוש', 'מאיוש', 'דני', 'תמי', 'יוני'];
export const remarks = [
  'לתרגל חניה במקביל',
  'לעבור על כללי זכות קדימה',
  'נהיגה בעיר בשעת עומס',
  'להביא משקפיים',
  'תרגול זינוק בעלייה',
  'לסכם את השיעור הקודם',
];

/**
 * A whole number from 0 to limit - 1, the limit itself never being reached.
 */
export const randomBelow = (limit: number) => Math.floor(Math.random() * limit);
/**
 * Every item is equally likely. The list must not be empty, or the result is undefined despite its
 * type.
 */
export const pick = <T>(list: readonly T[]): T => list[randomBelow(list.length)] as T;
