import type { Connect, Plugin } from 'vite';
import { answerAsVendor } from './server.ts';

const middleware: Connect.NextHandleFunction = (request, response) => void answerAsVendor(request, response);

/** Lets the development, test and preview servers answer as the vendor's beside the application. */
export const vendor = (): Plugin => ({
  name: 'vendor',
  configureServer: ({ middlewares }) => void middlewares.use('/vendor', middleware),
  configurePreviewServer: ({ middlewares }) => void middlewares.use('/vendor', middleware),
});
