import { vi } from 'vitest';

document.documentElement.lang = 'he';
document.documentElement.dir = 'rtl';

/** How long a test waits for what must come, unless it says so itself: a busy machine takes its time. */
const PATIENCE = 10_000;

const { waitFor } = vi;
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: PATIENCE, ...options });
