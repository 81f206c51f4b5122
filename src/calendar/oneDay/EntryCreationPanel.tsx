/*
 * Draws one button for each row of the offers table, plus one that closes the panel, and turns a
 * press into an EntryCreationRequested event for the panel's date. Tap and hold share #request,
 * which sends the chosen offer through ask and keeps the panel inert until that resolves. The
 * panel creates no entry itself and does not close itself after a request.
 */
import { calendarEvents } from '../../core/events/calendarEvents';
import { Button } from '../../platform/ui/Button';
import { Component, type ComponentEvents } from '../../platform/ui/Component';
import { ask } from '../../ui/ask';
import './EntryCreationPanel.css';

interface Offer {
  entryType: 'lesson' | 'test' | 'theory' | 'meeting';
  /**
   * Left out, it reaches the event as an empty object.
   */
  entryParams?: Readonly<Record<string, unknown>>;
}

/** What a tap creates, and what a hold does. */
const offers: readonly { text: string; icon: string; look: string; tap: Offer; hold?: Offer }[] = [
  {
    text: 'שיעור',
    icon: 'Steering-Wheel',
    look: 'lesson',
    tap: { entryType: 'lesson' },
    hold: { entryType: 'lesson', entryParams: { length: 2 } },
  },
  {
    text: 'טסט',
    icon: 'Graduation-Cap',
    look: 'test',
    tap: { entryType: 'test' },
    hold: { entryType: 'test', entryParams: { count: 2 } },
  },
  { text: 'תאוריה', icon: 'Report-Card', look: 'theory', tap: { entryType: 'theory' } },
  { text: 'מ.פ', icon: 'Road', look: 'internalTest', tap: { entryType: 'test', entryParams: { isInternal: true } } },
  { text: 'פגישה', icon: 'Tie', look: 'meeting', tap: { entryType: 'meeting' } },
];

/** Offers what can be created at a free time. */
export class EntryCreationPanel extends Component {
  static override readonly tag: string = 'calendar-oneday-entrycreationpanel';
  declare readonly events: ComponentEvents;

  /**
   * Has to be given by whoever creates the panel, as no default is set here.
   */
  date!: Date;

  async #request({ entryType, entryParams = {} }: Offer): Promise<void> {
    const entryDateAndTime = this.date;
    // Another tap doesn't create another one.
    this.inert = true;
    await ask(this, new calendarEvents.EntryCreationRequested({ entryType, entryDateAndTime, entryParams }));
    this.inert = false;
  }

  protected override build(): void {
    this.append(
      ...offers.map(({ text, icon, look, tap, hold }) => {
        // Undefined without a hold offer, and spreading that adds nothing, so the theory button,
        // for example, gets no onHold.
        const onHold = hold && { onHold: () => void this.#request(hold) };
        return (
          <Button
            class={`calendar-oneday-offer ${look}`}
            icon={icon}
            text={text}
            onTap={() => void this.#request(tap)}
            {...onHold}
          />
        );
      }),
      <Button icon="Cancel-2" look="plain" ariaLabel="סגור" onTap={() => this.destroy()} />,
    );
  }
}
