/*
 * Puts a button with the date above the body of a single day. Both the tap and the hold on that
 * button end in #show, which hands the day to the calendar's state and leaves this item's own date
 * alone. refresh writes the button's text anew from that date before the base class refreshes the
 * rest.
 */
import { settingsManager } from '../../managers/SettingsManager';
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import { isSameDay, today } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { Button } from '../../platform/ui/Button';
import { create } from '../../platform/ui/Component';
import { alert } from '../../platform/ui/messageBox';
import { run } from '../../ui/run';
import { DailyItem } from '../daily/DailyItem';
import type { DayBody } from '../daily/DayBody';
import { OneDayBody } from './OneDayBody';

const EXPLANATION =
  'ניתן לגלול את התצוגה ימינה ושמאלה בדומה ליומן. בתצוגת החודש, נגיעה בשם החודש בראש התצוגה תציג את כל השנה. בתצוגת השנה, נגיעה בשנה בראש התצוגה תציג את כל העשור';

/** One day under its date. A tap on the date chooses another day, a hold goes back to today. */
export class OneDayItem extends DailyItem {
  static override readonly tag: string = 'calendar-oneday-item';

  readonly #date = create(Button, {
    class: 'calendar-oneday-date',
    look: 'plain',
    onTap: () => void run(() => this.#chooseDay(), { mask: false }),
    onHold: () => this.#show(today()),
  });

  #show(day: Date): void {
    // Compares days, not times: choosing 15:00 on the day already shown sets nothing.
    if (!isSameDay(day, this.date)) this.calendar.set({ day });
  }

  async #chooseDay(): Promise<void> {
    if (settingsManager.getUserSetting('showNewDateTimeComponentExplanation')) {
      // Stored before the alert opens, so the explanation counts as given even if it is never
      // closed.
      await settingsManager.setUserSetting('showNewDateTimeComponentExplanation', 0);
      await alert('הוראות', EXPLANATION);
    }
    const choice = { isTimePicker: false, selectedDateTime: this.date };
    const day = await userInterfaceManager.promptUserForDateTime(choice, this.#date);
    // Without a day from the prompt, the calendar stays where it is.
    if (day) this.#show(day);
  }

  override refresh(): Promise<void> {
    this.#date.text = formatDate(this.date, 'l, d/m/Y');
    return super.refresh();
  }

  protected override makeBody(): DayBody {
    return create(OneDayBody, { calendar: this.calendar, item: this });
  }

  protected override build(): void {
    super.build();
    // Has to follow super.build(), so that the date lands above what that has added.
    this.prepend(this.#date);
  }
}
