import type { ComponentClass } from '../platform/ui/Component';
import type { Screen } from './Screen';

/** The first screen, which always stays beneath the others. */
export const loadHome = async (): Promise<ComponentClass<Screen>> => (await import('../calendar/Calendar')).Calendar;
