/**
 * The base address of the vendor's server. By default a path of our own origin, behind which the web server passes
 * requests on: so the page needs to speak to no other origin.
 */
export const BASE_URL: string = import.meta.env.VITE_BASE_URL ?? '/vendor/';

/** The messaging service's page that opens a chat: a number and a text follow it. */
export const CHAT_URL: string = import.meta.env.VITE_CHAT_URL ?? 'https://wa.me/';
