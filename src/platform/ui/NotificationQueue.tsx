import { Button } from './Button';
import { texts } from './texts';
import './NotificationQueue.css';

const captions = { exit: 'close', yes: 'yes', no: 'no' } as const;
export type NotificationButton = keyof typeof captions;

export interface Notification {
  text: string;
  /** Names the strip's colours: "warning", "error", or any other word for calm ones. */
  notificationType: string;
  /** In milliseconds; 0 lets it stay until something else ends it. */
  duration: number;
  /** Whether it has a button that only closes it. */
  dismissable: boolean;
  buttons?: readonly NotificationButton[];
  /** Hears which button was pressed. */
  callback?: (button: NotificationButton) => void;
  scope?: object;
  /** Is given what ends the notification, to call when its reason is gone. */
  manualDismiss?: (dismiss: () => void) => void;
  manualDismissScope?: object;
}

/** Shows notifications on a strip above the screens, one at a time in the order in which they came. */
export class NotificationQueue {
  readonly #waiting: Notification[] = [];

  /** The first one is the one on the strip. */
  add(notification: Notification): void {
    if (this.#waiting.push(notification) === 1) this.#show(notification);
  }

  #show(notification: Notification): void {
    const { text, notificationType, duration, dismissable, buttons = [], manualDismiss } = notification;
    const endsByItself = duration > 0 || buttons.length > 0 || manualDismiss !== undefined;
    const offered = new Set(dismissable || !endsByItself ? [...buttons, 'exit' as const] : buttons);

    const end = (pressed?: NotificationButton) => {
      if (this.#waiting[0] !== notification) return;
      clearTimeout(timer);
      strip.remove();
      this.#waiting.shift();
      const [next] = this.#waiting;
      if (next) this.#show(next);
      if (pressed) notification.callback?.call(notification.scope, pressed);
    };
    const strip = (
      <div class="notification" data-type={notificationType} popover="manual" role="status">
        <p>{text}</p>
        {[...offered].map((button) => (
          <Button
            text={texts[captions[button]]}
            look={button === 'yes' ? 'strong' : 'plain'}
            onTap={() => end(button)}
          />
        ))}
      </div>
    ) as HTMLElement;
    const timer = duration > 0 ? setTimeout(end, duration) : undefined;
    document.body.append(strip);
    strip.showPopover();
    manualDismiss?.call(notification.manualDismissScope, () => end());
  }
}

export const notificationQueue = new NotificationQueue();
