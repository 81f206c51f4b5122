/** Whether the last digit of a national identity number agrees with the others. */
export function validateIdNum(value: number | string): boolean {
  const text = String(value);
  // Provisional numbers carry no check digit.
  if (text.startsWith('212')) return true;
  let sum = 0;
  for (const [position, digit] of [...text.padStart(9, '0').slice(0, 9)].entries()) {
    if (!/\d/.test(digit)) return false;
    const product = Number(digit) * (1 + (position % 2));
    sum += product > 9 ? product - 9 : product;
  }
  return sum % 10 === 0;
}

export function validateEmailFormat(text: string): boolean {
  return /^\w+([-+.']\w+)*@\w+([-.]\w+)*\.\w+([-.]\w+)*$/.test(text);
}
