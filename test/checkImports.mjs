// Part of `npm run check`: imports point only the way that docs/architecture.md draws.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** From the lowest to the highest; the feature folders lie above them all, and the files of `src` itself on top. */
const ROOMS = [['platform'], ['core'], ['data'], ['model', 'schema'], ['database'], ['managers'], ['ui']];
const FEATURES = ROOMS.length;
const IMPORT = /\b(?:(?:import|export)\s+(type\s)?[^'";]*?\bfrom\s*|import\s*\(?\s*)'(\.[^']+)'/g;

const files = readdirSync('src', { recursive: true })
  .filter((file) => /\.tsx?$/.test(file) && !/\.(test|fixture)\./.test(file))
  .map((file) => join('src', file));

const roomOf = (path) => (path.split('/').length > 2 ? path.split('/')[1] : '');

function levelOf(room) {
  const level = ROOMS.findIndex((rooms) => rooms.includes(room));
  return room ? (level < 0 ? FEATURES : level) : FEATURES + 1;
}

function isAllowed(file, target, isType) {
  if (!target.startsWith('src/')) return false;
  const [from, to] = [roomOf(file), roomOf(target)];
  if (from === to || levelOf(to) < levelOf(from)) return true;
  // One feature may use another's widgets.
  if (levelOf(from) === FEATURES && levelOf(to) === FEATURES) return true;
  // The catalogues of events name the records that they carry.
  return isType && file.startsWith('src/core/events/');
}

const wrong = files.flatMap((file) =>
  [...readFileSync(file, 'utf8').matchAll(IMPORT)]
    .map(([, isType, path]) => ({ target: join(dirname(file), path), isType }))
    .filter(({ target, isType }) => !isAllowed(file, target, isType))
    .map(({ target }) => `${file} may not import ${target}`),
);
/** Of two features, one may use the other's widgets, never both each other's. */
const pairs = new Set(
  files.flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(IMPORT)]
      .map(([, , path]) => [roomOf(file), roomOf(join(dirname(file), path))])
      .filter(([from, to]) => from !== to && levelOf(from) === FEATURES && levelOf(to) === FEATURES)
      .map((pair) => pair.join(' ')),
  ),
);
for (const pair of pairs) {
  const [from, to] = pair.split(' ');
  if (from < to && pairs.has(`${to} ${from}`)) wrong.push(`${from} and ${to} may not both import each other`);
}
if (wrong.length) {
  console.error(wrong.join('\n'));
  process.exit(1);
}
