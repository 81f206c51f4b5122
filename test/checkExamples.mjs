// Part of `npm run check`: an example in the documents that names its file (```tsx src/…) stands there to the letter.
import { readdirSync, readFileSync } from 'node:fs';

const documents = ['docs', 'src']
  .flatMap((folder) => readdirSync(folder, { recursive: true }).map((file) => `${folder}/${file}`))
  .filter((file) => file.endsWith('.md'));

const flat = (code) => code.replace(/\s+/g, ' ').trim();

const wrong = documents.flatMap((document) =>
  [...readFileSync(document, 'utf8').matchAll(/```tsx? (src\/\S+)\n(.*?)```/gs)]
    .filter(([, file, code]) => !flat(readFileSync(file, 'utf8')).includes(flat(code)))
    .map(([, file]) => `${document}: the example is no longer what ${file} says`),
);
if (wrong.length) {
  console.error(wrong.join('\n'));
  process.exit(1);
}
