import { ask } from '../platform/ui/messageBox';

/** Tells what speaks against something, and asks whether the user wants it all the same. */
export async function insists(
  message: string,
  [no, yes]: readonly [string, string] = ['בטל', 'אשר'],
  title = 'אזהרה',
): Promise<boolean> {
  const choices = [
    { text: no, value: false },
    { text: yes, value: true, look: 'strong' as const },
  ];
  return (await ask({ title, message, choices })) ?? false;
}
