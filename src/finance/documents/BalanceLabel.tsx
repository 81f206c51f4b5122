import { roundToCents } from '../../core/money';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { isSameDay } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { Component } from '../../platform/ui';
import './BalanceLabel.css';

/** A number keeps its minus on its left in a Hebrew line. */
const amount = (value: number | string) => <bdi dir="ltr">{value}</bdi>;

/** What the one who pays has left, or owes below 0: now, with what is booked, and on the document's day. */
export class BalanceLabel extends Component {
  static override readonly tag: string = 'balance-label';

  #studentId = 0;
  readonly #now = (<p>יתרה:</p>) as HTMLElement;
  readonly #then = (<p hidden />) as HTMLElement;

  async showSponsor(sponsorId: number): Promise<void> {
    this.#now.replaceChildren('יתרה: ', amount(await sponsorsManager.loadSponsorBalanceById(sponsorId)));
  }

  async showStudent(studentId: number, date: Date): Promise<void> {
    this.#studentId = studentId;
    const reserved = await studentsManager.loadReservationBalance(studentId);
    const balance = await studentsManager.loadBalance(studentId);
    const withReserved = roundToCents(balance + reserved).toFixed(2);
    const label = ['יתרה: ', amount(balance), '\u00a0\u00a0 יתרה כולל הזמנות פתוחות: ', amount(withReserved)];
    this.#now.replaceChildren(...label);
    await this.showDay(date);
  }

  /** Adds the balance of another day than today. */
  async showDay(date: Date): Promise<void> {
    this.#then.hidden = !this.#studentId || isSameDay(date, new Date());
    if (this.#then.hidden) return;
    const balance = await studentsManager.loadBalance(this.#studentId, date);
    this.#then.replaceChildren(`ב${formatDate(date, 'j/n/y H:i')} היתרה: `, amount(balance));
  }

  protected override build(): void {
    this.append(this.#now, this.#then);
  }
}
