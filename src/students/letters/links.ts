/**
 * Holds the list of public services that is sent to students, and turns it into numbered lines of
 * text. A service's number is its place in the list plus one, so moving or inserting an entry
 * renumbers those after it. A label with a line break becomes two lines, followed by the address
 * on a line of its own. The tenth entry, at index 9, gets three spaces before its address instead
 * of four, and this goes by position, not by service.
 */
const ministry = 'https://www.gov.il/he/departments/ministry_of_transport_and_road_safety';
/**
 * Shared by the entries for the test fee and for issuing a licence, so a change here moves both.
 */
const payments = 'https://ecom.gov.il/';

/** The public services on the way to a licence, in the order in which students need them. */
const services: readonly (readonly [label: string, address: string])[] = [
  ['תחילת תהליך הנהיגה - הצהרת בריאות', 'https://my.gov.il/'],
  ['תחנות לצילום ובדיקת עיניים', ministry],
  ['מאגר שאלות תאוריה ב-6 שפות', 'https://www.gov.il/he/departments/dynamiccollectors/theoryexamhe_data'],
  ['מוקדים למבחן תיאוריה', ministry],
  ['ברוש למורה', ministry],
  ['ברוש לבתי הספר', ministry],
  ['ברוש לתלמידים', ministry],
  ['שליחת הצהרה נהג - סיום מלווה', 'https://my.gov.il/'],
  ['תשלום אגרת מבחן', payments],
  ['ערעור מבחן נהיגה\n    ערעור לתוצאת ערעור הזכיין', ministry],
  ['הוצאת רישיון/היתר נהיגה חדש - כפל רישיון', payments],
  ['רשות המסים - אזור אישי', 'https://www.gov.il/he/departments/israel_tax_authority'],
  ['רישום למוקדי קורסי ריענון וניקוד', ministry],
  ['אזור אישי ממשלתי - משרד הפנים', 'https://my.gov.il/'],
  ['העברת בעלות דרך האינטרנט', ministry],
  ['אזור אישי - ביטוח לאומי', 'https://ps.btl.gov.il/'],
  ['טפסים מקוונים - פניות הציבור\n    משרד התחבורה', ministry],
  ['זימון תור מראש - משרד הרישוי', 'https://govisit.gov.il/'],
  ['פקודת תעבורה', 'https://he.wikisource.org/wiki/פקודת_התעבורה'],
  ['תקנות תעבורה', 'https://he.wikisource.org/wiki/תקנות_התעבורה'],
  ['לוח התמרורים המלא', ministry],
  ['דובר משרד התעבורה - עדכונים וחדשות', ministry],
  ['חוברת נוסח אישום - דו"חות', 'https://www.gov.il/he/departments/israel_police'],
];

/** The lines of the message between its greeting and the teacher's name. */
export const linkLines: readonly string[] = [
  '    להלן ריכוז תהליכים בדרך להוצאת רישיון נהיגה:',
  ...services.flatMap(([label, address], index) => [
    ...`    ${index + 1}.${label}`.split('\n'),
    `${index === 9 ? '   ' : '    '}${address}`,
  ]),
  '    בהצלחה.',
];
