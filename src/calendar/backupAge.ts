import { formatDate } from '../platform/formatDate';

const DAY = 24 * 60 * 60 * 1000;

/** How old the latest backup is, in few words; `isOld` when it is time for another. */
export function describeBackup(backup: Date, now: Date, isPhone: boolean): { text: string; isOld: boolean } {
  const days = Math.floor((now.getTime() - backup.getTime()) / DAY);
  if (days === 0 && backup.getDate() === now.getDate()) return { text: formatDate(backup, 'H:i'), isOld: false };
  if (days === 0 || days === 1) return { text: isPhone ? `${days} אתמול` : 'אתמול', isOld: false };
  return { text: isPhone ? `${days} יום` : `${days} ימים. הורד גיבוי`, isOld: true };
}
