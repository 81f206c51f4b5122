import { defineConfig, type Plugin } from 'vite';
import { VitePWA } from 'vite-plugin-pwa';
import { vendor } from './vendor/plugin.ts';

/**
 * Unset, empty, 0 or not a number all give 8080.
 */
const port = Number(process.env.PORT) || 8080;

/** Nothing runs, loads or connects but what belongs to the application, and the servers that its settings name. */
function contentSecurityPolicy(): Plugin {
  let policy: string;
  return {
    name: 'content-security-policy',
    apply: 'build',
    configResolved: ({ env }) => {
      // An address that is unset or can't be parsed is dropped, leaving only `'self'`. The others
      // are cut to their origin, so a path in the setting doesn't narrow the policy.
      const origins = (...addresses: string[]) =>
        ["'self'", ...addresses.filter((address) => URL.canParse(address)).map((url) => new URL(url).origin)].join(' ');
      // With `default-src 'none'`, whatever has no directive of its own is blocked, so a new kind
      // of resource needs a line here. `'wasm-unsafe-eval'` lets WebAssembly compile without
      // allowing `eval` for scripts.
      policy = [
        "default-src 'none'",
        "script-src 'self' 'wasm-unsafe-eval'",
        "style-src 'self'",
        "font-src 'self'",
        "img-src 'self' data: blob:",
        `connect-src ${origins(env.VITE_BASE_URL)}`,
        "worker-src 'self'",
        `frame-src ${origins(env.VITE_BASE_URL, env.VITE_CLEARING_URL)}`,
        "manifest-src 'self'",
        "base-uri 'none'",
        "form-action 'none'",
      ].join('; ');
    },
    // Put first in the head because a policy in a meta tag doesn't govern what stands before it.
    transformIndexHtml: () => [
      { tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content: policy }, injectTo: 'head-prepend' },
    ],
  };
}

/** Lets the page try a feature of the browser for which its origin holds a token. */
function originTrial(): Plugin {
  let token: string | undefined;
  return {
    name: 'origin-trial',
    configResolved: ({ env }) => {
      token = env.VITE_ORIGIN_TRIAL;
    },
    // Without a token the list is empty and the page gets no tag.
    transformIndexHtml: () =>
      token ? [{ tag: 'meta', attrs: { 'http-equiv': 'origin-trial', content: token }, injectTo: 'head' }] : [],
  };
}

/**
 * `assetsInlineLimit: 0` keeps assets as files: the policy allows no `data:` fonts, so an inlined
 * one would be blocked. Navigations under `/vendor/` are kept from the service worker's fallback
 * page, so they reach the server.
 */
export default defineConfig({
  server: { port },
  preview: { port, strictPort: true, host: 'localhost' },
  build: { target: 'es2023', assetsInlineLimit: 0 },
  worker: { format: 'es' },
  optimizeDeps: { include: ['chartist', 'lucide'], exclude: ['@sqlite.org/sqlite-wasm'] },
  plugins: [
    vendor(),
    contentSecurityPolicy(),
    originTrial(),
    VitePWA({
      registerType: 'prompt',
      injectRegister: false,
      workbox: {
        // The first visit too, so that screens not opened yet need no network either.
        clientsClaim: true,
        globPatterns: ['**/*.{html,js,css,wasm,woff2,svg,png}'],
        maximumFileSizeToCacheInBytes: 8 * 1024 * 1024,
        navigateFallbackDenylist: [/^\/vendor\//],
      },
      manifest: {
        name: 'Tamrix',
        short_name: 'Tamrix',
        description: 'ניהול בית ספר לנהיגה',
        lang: 'he',
        dir: 'rtl',
        display: 'standalone',
        background_color: '#f3f5f8',
        theme_color: '#15508f',
        icons: [
          { src: 'icon-192.png', sizes: '192x192', type: 'image/png' },
          { src: 'icon-512.png', sizes: '512x512', type: 'image/png', purpose: 'any maskable' },
          { src: 'icon.svg', sizes: 'any', type: 'image/svg+xml' },
        ],
      },
    }),
  ],
});
