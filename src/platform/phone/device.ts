export type DeviceType = 'phone' | 'tablet' | 'desktop';

/** What the page runs on, by the shorter side of the screen and the way it is pointed at. */
export function deviceType(): DeviceType {
  const shorter = Math.min(window.innerWidth, window.innerHeight);
  if (shorter < 600) return 'phone';
  return matchMedia('(pointer: coarse)').matches ? 'tablet' : 'desktop';
}
export const isPhone = (): boolean => deviceType() === 'phone';

/** The operating system as a text message or a report may name it. */
export function systemName(): string {
  const { userAgent } = navigator;
  const [, name] = /\b(Android|iPhone|iPad|Windows|Macintosh|Linux)\b/.exec(userAgent) ?? [];
  return name ?? 'Unknown';
}
