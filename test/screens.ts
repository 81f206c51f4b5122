import { expect, onTestFinished, vi } from 'vitest';
import { eventCentral } from '../src/core/events/EventCentral';
import type { BusEvent } from '../src/core/events/event';
import { chooseLanguage } from '../src/core/languages/languages';
import { startOrder } from '../src/managers/startOrder';
import { create } from '../src/platform/ui/Component';
import { isMasked } from '../src/platform/ui/Mask';
import { NavigationView } from '../src/platform/ui/NavigationView';
import { press, seen } from '../src/platform/ui/testing';
import { routes } from '../src/routes';
import { Router } from '../src/ui/router/Router';
import { Screen } from '../src/ui/Screen';

/**
 * The stack of screens with the application's own router, until the test has ended. Then every screen closes, and
 * must leave no listener on the bus.
 */
export async function showScreens(): Promise<NavigationView> {
  const listening = eventCentral.size;
  const navigation = create(NavigationView);
  document.body.append(navigation);
  await navigation.push(create(Screen, { title: 'יומן' }));
  new Router(navigation, routes);
  onTestFinished(() => {
    navigation.destroy();
    expect(eventCentral.size).toBe(listening);
  });
  return navigation;
}

/** Starts language and services on the school as it is now, and then shows the stack of screens. */
export async function startScreens(): Promise<NavigationView> {
  await chooseLanguage('Hebrew');
  for (const service of startOrder) await service.init();
  return showScreens();
}

/** Requests a screen and answers it when it has opened and loaded. */
export async function openScreen(navigation: NavigationView, request: BusEvent): Promise<Screen> {
  const below = navigation.activeView;
  eventCentral.fire(null, request);
  await vi.waitFor(() => expect([navigation.activeView !== below, isMasked()]).toEqual([true, false]), {
    timeout: 15_000,
    interval: 5,
  });
  return navigation.activeView as Screen;
}

/** Waits until the screen with that title is on top and has loaded. */
export async function arrives(navigation: NavigationView, title: string): Promise<Screen> {
  await vi.waitFor(() => expect([navigation.activeView?.title, isMasked()]).toEqual([title, false]), {
    timeout: 15_000,
    interval: 5,
  });
  return navigation.activeView as Screen;
}

/** Presses a button of the message that says so, and waits until it has gone. */
export async function acknowledge(message: string, button = 'אישור'): Promise<void> {
  const dialog = await vi.waitFor(() => {
    const found = seen('dialog:not(.leaving)');
    expect(found?.textContent).toContain(message);
    return found!;
  });
  press(button);
  // This very one: the same question may be asked again at once.
  await vi.waitFor(() => expect(dialog.isConnected).toBe(false));
  // Whoever asked goes on from here.
  await new Promise((resolve) => setTimeout(resolve));
}

/** The texts of the rows that a list shows. */
export const rowsOf = (screen: HTMLElement): string[] =>
  [...screen.querySelectorAll('[data-row]')].filter((row) => row.checkVisibility()).map((row) => row.textContent ?? '');

const findRow = (screen: HTMLElement, text: string): Promise<HTMLElement> =>
  vi.waitFor(() => {
    const found = [...screen.querySelectorAll<HTMLElement>('[data-row]')].find((one) =>
      one.textContent?.includes(text),
    );
    if (!found) throw new Error(`No row "${text}"`);
    return found;
  });

/** Taps the row that says so. */
export async function tapRow(screen: HTMLElement, text: string): Promise<void> {
  (await findRow(screen, text)).click();
}

/** Holds the row that says so, until the screen with that title has come of it. */
export async function holdRow(navigation: NavigationView, text: string, title: string): Promise<Screen> {
  const row = await findRow(navigation, text);
  const pointer = { bubbles: true, isPrimary: true };
  row.dispatchEvent(new PointerEvent('pointerdown', pointer));
  const screen = await arrives(navigation, title);
  row.dispatchEvent(new PointerEvent('pointerup', pointer));
  row.click();
  return screen;
}
