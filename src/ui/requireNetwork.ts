import { networkManager } from '../managers/NetworkManager';
import { alert } from '../platform/ui/messageBox';

/** Whether the device is online; where it isn't, the user is told. */
export async function requireNetwork(): Promise<boolean> {
  if (networkManager.isOnline()) return true;
  await alert('אין חיבור', 'לא ניתן לבצע את הפעולה כיוון שאינך מחובר לאינטרנט. אנא דאג לחיבור ונסה שוב');
  return false;
}
