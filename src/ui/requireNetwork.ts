import { networkManager } from '../managers/NetworkManager';
import { alert } from '../platform/ui/messageBox';
import { run } from './run';

/** Whether the server answers, which the user waits for: a device may have Wi-Fi but no internet. */
export async function hasNetwork(): Promise<boolean> {
  let isOnline = false;
  await run(async () => {
    isOnline = await networkManager.checkIsOnline();
  });
  return isOnline;
}

/** The same; where it doesn't, the user is told. */
export async function requireNetwork(): Promise<boolean> {
  if (await hasNetwork()) return true;
  await alert('אין חיבור', 'לא ניתן לבצע את הפעולה כיוון שאינך מחובר לאינטרנט. אנא דאג לחיבור ונסה שוב');
  return false;
}
