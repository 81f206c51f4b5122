const isForRoom = (error: unknown) =>
  (error instanceof DOMException && error.name === 'QuotaExceededError') ||
  // A write that is cut short.
  /write\(\) failure|bytes but wrote|disk is full/.test(String(error));

let wasRefused = false;

/** Listens to why the storage refuses: the database only says that it does. To be called before the library loads. */
export function watchStorage(): void {
  const error = (...words: unknown[]) => {
    wasRefused ||= words.some(isForRoom);
    console.error(...words);
  };
  Object.assign(globalThis, { sqlite3ApiConfig: { error } });
}

/** Whether the device had no room for what has just failed. */
export function lackedRoom(error: unknown): boolean {
  const answer = wasRefused || isForRoom(error);
  wasRefused = false;
  return answer;
}

const TRIAL = /^\.opfs-sahpool-sync-check/;

/**
 * The library tries every storage out with a new file, for which a full device has no room; so it would not open the
 * files that are there. From now on it only believes that it does.
 */
export function spareTrial(): void {
  const { prototype } = FileSystemDirectoryHandle;
  const { getFileHandle, removeEntry } = prototype;
  const file = { createSyncAccessHandle: async () => ({ close() {} }) } as unknown as FileSystemFileHandle;
  prototype.getFileHandle = function (name, options) {
    return TRIAL.test(name) ? Promise.resolve(file) : getFileHandle.call(this, name, options);
  };
  prototype.removeEntry = function (name, options) {
    return TRIAL.test(name) ? Promise.resolve() : removeEntry.call(this, name, options);
  };
}
