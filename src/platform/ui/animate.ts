const calm = matchMedia('(prefers-reduced-motion: reduce)');

/** Plays a movement and resolves after it; a page in the background plays none, yet the promise never hangs. */
export function animate(element: Element, frames: Keyframe[], duration = 250): Promise<void> {
  if (calm.matches || !element.isConnected) return Promise.resolve();
  element.animate(frames, { duration, easing: 'ease-out', fill: 'backwards' });
  return new Promise((resolve) => setTimeout(resolve, duration));
}
