const type = { allowNameChange: 1, allowActiveChange: 1, isActive: 1, allowVatChange: 1 };

export const expenseTypes = [
  { ...type, _ROWID_: 1, name: 'מס הכנסה' },
  { ...type, _ROWID_: 2, name: 'ביטוח לאומי' },
  { ...type, _ROWID_: 3, name: 'מע"מ' },
  { ...type, _ROWID_: 4, name: 'דלק', allowVatChange: 0 },
  { ...type, _ROWID_: 5, name: 'סולר', allowVatChange: 0 },
  { ...type, _ROWID_: 6, name: 'הוצאות מחשוב Velmora מערכות' },
];

/** The share of the VAT on each type that the tax office recognises: taxes carry none. */
export const expenseTypesVats = [0, 0, 0, 1, 1, 1].map((percentage, index) => ({
  expenseTypeId: index + 1,
  percentage,
  isDeleted: 0,
  start: 0,
  finish: 9999999999,
}));
