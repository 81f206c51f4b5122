import { run } from '../ui/run';

const SLOW = 400;

/** Locks the screen while something works, but only where it takes long enough to be noticed. */
export function maskWhenSlow(work: Promise<unknown>): void {
  const timer = setTimeout(() => void run(() => work), SLOW);
  void work.finally(() => clearTimeout(timer));
}
