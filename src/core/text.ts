export function uncapitalize<T extends string>(text: T): Uncapitalize<T> {
  return (text.charAt(0).toLowerCase() + text.slice(1)) as Uncapitalize<T>;
}

export function capitalize<T extends string>(text: T): Capitalize<T> {
  return (text.charAt(0).toUpperCase() + text.slice(1)) as Capitalize<T>;
}

/** Whether a text holds digits only; so does the empty one. */
export function isNumber(text: string): boolean {
  return /^\d*$/.test(text);
}

/** A phone number with its dashes: 050-123-4567. */
export function getFormattedPhoneNumber(text: string): string {
  return text.replaceAll('-', '').replace(/^(.+)(.{3})(.{4})$/s, '$1-$2-$3');
}

export function base64ArrayBuffer(buffer: ArrayBuffer): string {
  let binary = '';
  for (const byte of new Uint8Array(buffer)) binary += String.fromCharCode(byte);
  return btoa(binary);
}
