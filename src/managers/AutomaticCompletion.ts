import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { LOG_LEVEL_ERROR, logger } from '../core/Log';
import type { NumberSettingKey } from '../core/userSettings';
import { settingsManager } from './SettingsManager';

const WAIT = 10_000;
const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

export interface CompletionRule {
  /** The setting with the minutes from an entry's start to its completion; 0 is never. */
  minutes: NumberSettingKey;
  /** Completes the reservations that began between two moments. */
  complete(from: Date, to: Date): Promise<void>;
}

/** Completes past reservations of one service, over and over while the user's settings ask for it. */
export class AutomaticCompletion {
  readonly #rules: readonly CompletionRule[];
  readonly #isAllowed: () => boolean;
  #isRunning = false;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(rules: readonly CompletionRule[], isAllowed: () => boolean = () => true) {
    this.#rules = rules;
    this.#isAllowed = isAllowed;
    eventCentral.listen(controllerEvents.UserSettingsEdited, (_, { keys }) => {
      if (rules.some(({ minutes }) => keys.includes(minutes))) this.#follow();
    });
  }

  get isRunning(): boolean {
    return this.#isRunning;
  }

  /** Begins with the first pass ten seconds from now. */
  start(): void {
    if (!this.#isAllowed() || !this.#activeRules().length) return;
    this.#isRunning = true;
    this.#wait();
  }

  /** Completes at once what came due while the application was closed, then goes on. */
  async startWithPass(): Promise<void> {
    if (this.#activeRules().length) await this.pass();
    this.start();
  }

  cancel(): void {
    this.#isRunning = false;
    clearTimeout(this.#timer);
  }

  /** One pass over all that is due. What fails is logged, and due again in the next pass. */
  async pass(): Promise<void> {
    const rules = this.#activeRules();
    if (!rules.length) logger.log(LOG_LEVEL_ERROR, 'performAutoDone called despite no such configuration');
    const now = Date.now();
    const from = new Date(now - settingsManager.getUserSetting('maxDaysInPastForAutoDone') * DAY);
    for (const { minutes, complete } of rules) {
      const to = new Date(now - settingsManager.getUserSetting(minutes) * MINUTE);
      await complete(from, to).catch((error) => logger.error(`Following ${minutes} failed`, error));
    }
  }

  #activeRules(): CompletionRule[] {
    return this.#rules.filter(({ minutes }) => settingsManager.getUserSetting(minutes) > 0);
  }

  /** Starts or stops as the settings now say. */
  #follow(): void {
    if (!this.#activeRules().length) this.cancel();
    else if (!this.#isRunning) this.start();
  }

  #wait(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(async () => {
      await this.pass();
      if (this.#isRunning) this.#wait();
    }, WAIT);
  }
}
