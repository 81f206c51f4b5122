import { EntryItem } from './EntryItem';

/** Money that changed hands: it marks a moment, and was never reserved. */
export abstract class MoneyMoment extends EntryItem {
  doesHaveDuration(): boolean {
    return false;
  }

  canEntryBeComplete(): boolean {
    return false;
  }

  canEntryBeCompleteAndMoney(): boolean {
    return false;
  }

  canEntryBeCancelledAndCharged(): boolean {
    return false;
  }
}
