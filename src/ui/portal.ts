import { addressOf } from '../core/http';

/** The licensing authority's portal for driving teachers, which the bar links to. */
export const portalAddress = (): string => import.meta.env.VITE_PORTAL_URL ?? addressOf('portal/');
