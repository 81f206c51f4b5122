export type DeviceType = 'phone' | 'tablet' | 'desktop';

/**
 * What the page runs on, by the shorter side of its window and the way it is pointed at. A keyboard on the screen takes
 * some of the window's height, so there the screen's own counts.
 */
export function deviceType(): DeviceType {
  const isTouched = matchMedia('(pointer: coarse)').matches;
  const height = isTouched ? Math.min(screen.width, screen.height) : window.innerHeight;
  if (Math.min(window.innerWidth, height) < 600) return 'phone';
  return isTouched ? 'tablet' : 'desktop';
}
export const isPhone = (): boolean => deviceType() === 'phone';

/** The operating system as a text message or a report may name it. */
export function systemName(): string {
  const { userAgent } = navigator;
  const [, name] = /\b(Android|iPhone|iPad|Windows|Macintosh|Linux)\b/.exec(userAgent) ?? [];
  return name ?? 'Unknown';
}

const connections: Readonly<Record<string, string>> = {
  ethernet: 'Ethernet',
  wifi: 'WiFi',
  cellular: 'Cell generic',
  none: 'No network',
};

/** What connects the device to the network, as far as the browser tells. */
export function connectionName(): string {
  if (!navigator.onLine) return 'No network';
  const { connection } = navigator as Navigator & { connection?: { type?: string; effectiveType?: string } };
  const { type = '', effectiveType = '' } = connection ?? {};
  if (type === 'cellular' && /^[234]g$/.test(effectiveType)) return `Cell ${effectiveType.toUpperCase()}`;
  return connections[type] ?? 'Unknown';
}
