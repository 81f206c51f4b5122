import { showNotice } from './notice';

const LOCK = 'tamrix';

/**
 * Resolves once no other window of this browser has the application open: the database can serve one only. Until
 * then the page says so.
 */
export async function holdTheOnlyWindow(): Promise<void> {
  if (await hold({ ifAvailable: true })) return;
  const notice = showNotice('היישום כבר פתוח בחלון אחר', 'יש לסגור את החלון האחר. היישום ימשיך כאן מעצמו.');
  await hold({});
  notice.remove();
}

/** Holds the lock until the page goes away; answers false when it can't be had at once. */
function hold(options: LockOptions): Promise<boolean> {
  return new Promise((resolve, reject) => {
    navigator.locks
      .request(LOCK, options, (lock) => {
        resolve(lock !== null);
        return lock && new Promise(() => {});
      })
      .catch(reject);
  });
}
