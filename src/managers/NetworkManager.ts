import { request } from '../core/http';
import { Manager } from './Manager';

const PATIENCE = 5000;

/** Knows whether the device is online. */
export class NetworkManager extends Manager {
  /** What the last look at the server told. */
  isOnlineResult = false;

  /** What the device itself says, at once: false is certain, true only means that a request is worth trying. */
  isOnline(): boolean {
    return navigator.onLine;
  }

  /** Makes certain, by asking the server. */
  async checkIsOnline(): Promise<boolean> {
    this.isOnlineResult =
      this.isOnline() &&
      (await request('online', { timeout: PATIENCE }).then(
        // The sign-in page of a hotel's network answers too.
        (answer) => answer.trim() === 'ok',
        () => false,
      ));
    return this.isOnlineResult;
  }
}

export const networkManager = new NetworkManager();
