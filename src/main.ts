import './platform/ui/base.css';
import { registerSW } from 'virtual:pwa-register';
import { Application } from './Application';
import { logger } from './core/Log';
import { tellOfLostCharges } from './finance/payments/openCharges';
import { findStorage } from './platform/findStorage';
import { holdTheOnlyWindow } from './platform/onlyWindow';
import { confirm } from './platform/ui/messageBox';
import { home, routes } from './routes';
import { showViewport } from './ui/showViewport';

// On a phone nobody sees the console: what no one has caught goes to the log.
addEventListener('error', ({ error, message }) => logger.error('Uncaught', error ?? message));
addEventListener('unhandledrejection', ({ reason }) => logger.error('Uncaught', reason));

const reload = registerSW({
  onNeedRefresh: async () => {
    // The mark at the end keeps the question mark there, in a page that runs from right to left.
    const question = 'This application has just successfully been updated to the latest version. Reload now?\u200e';
    if (await confirm('Application Update', question)) await reload();
  },
  onRegisterError: (error) => logger.error('The application was not kept for use without a network', error),
});

const loading = document.getElementById('appLoadingIndicator');
await findStorage();
await holdTheOnlyWindow();
if (await new Application(() => showViewport({ routes, home })).start()) {
  loading?.remove();
  void tellOfLostCharges();
} else location.reload();
