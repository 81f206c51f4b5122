import { buffer } from 'node:stream/consumers';
import type { Plugin } from 'vite';

/**
 * Keeps the first new school for the other files of tests: on a busy machine it takes seconds to build. A change of any
 * file makes it a thing of the past.
 */
export function keptSchool(): Plugin {
  let school: Buffer | undefined;
  return {
    name: 'kept-school',
    configureServer({ middlewares, watcher }) {
      watcher.on('change', () => {
        school = undefined;
      });
      middlewares.use('/kept-school', async (request, response) => {
        if (request.method === 'PUT') school = await buffer(request);
        else response.statusCode = school ? 200 : 204;
        response.end(request.method === 'PUT' ? undefined : school);
      });
    },
  };
}
