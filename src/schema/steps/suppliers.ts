export const defaultSupplier = 'ספק ברירת מחדל';
export const taxOffices = ['ביטוח לאומי', 'מס הכנסה', 'מע"מ'];

/** The maker of this software, under whom its own invoices are entered. */
export const maker = {
  firstName: 'Velmora מערכות מחשבים מתקדמות בע"מ',
  lastName: '',
  comments: 'שרותי תוכנה ומחשבים',
  idNum: 510000000,
  address: 'דרך היצירה 12',
  city: 'חיפה',
  zipCode: 3300000,
  email: 'office@velmora.example',
  cellPhone: '050-0000100',
  homePhone: '04-0000100',
  faxPhone: '04-0000101',
};
export const makerContactPerson = 'שירות הלקוחות';
