/**
 * The base address of the vendor's server. By default a path of our own origin, behind which the web server passes
 * requests on: so the page needs to speak to no other origin.
 */
export const BASE_URL: string = import.meta.env.VITE_BASE_URL ?? '/vendor/';

/** The base address of the gateway whose page takes card payments. */
export const CLEARING_URL: string = import.meta.env.VITE_CLEARING_URL ?? '/vendor/clearing';

/** The messaging service's page that opens a chat: a number and a text follow it. */
export const CHAT_URL: string = import.meta.env.VITE_CHAT_URL ?? 'https://wa.me/';

/** The number under which the tax authority has registered this software. */
export const CERTIFICATE_NUMBER: string = import.meta.env.VITE_CERTIFICATE_NUMBER ?? '00000000';

/** How long a start waits before its first step, in milliseconds: time to attach a debugger to a phone. */
export const SLEEP_BEFORE_INIT = import.meta.env.VITE_SLEEP_BEFORE_INIT === 'true' ? 5000 : 0;

/** Stands at the foot of printed documents. */
export const PRODUCER = { name: 'Tamrix', phone: '1-700-555-010' };
