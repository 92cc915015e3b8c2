// Fails if the JavaScript that a first page loads exceeds its budget, compressed. Needs a build by `vite build
// --manifest`.
import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

const [folder = 'dist'] = process.argv.slice(2);
const manifest = JSON.parse(readFileSync(`${folder}/.vite/manifest.json`, 'utf8'));
const pages = [
  { name: 'sign-in page', limit: 200, chunks: ['index.html', 'src/features/signIn/SignInPage.tsx'] },
  { name: 'first home page', limit: 265, chunks: ['index.html', 'home', 'src/ui/icons/shapes.ts'] },
];
const chunksByName = Object.fromEntries(Object.values(manifest).map((entry) => [entry.name, entry]));

function scriptsOf(chunk, scripts = new Set()) {
  const entry = manifest[chunk] ?? chunksByName[chunk];
  if (!entry) throw new Error(`${chunk} is no chunk of its own any more`);
  if (scripts.has(entry.file)) return scripts;
  if (entry.file.endsWith('.js')) scripts.add(entry.file);
  for (const other of entry.imports ?? []) scriptsOf(other, scripts);
  return scripts;
}

let isOver = false;
for (const { name, limit, chunks } of pages) {
  const scripts = new Set(chunks.flatMap((chunk) => [...scriptsOf(chunk)]));
  const size = [...scripts].reduce((sum, file) => sum + gzipSync(readFileSync(`${folder}/${file}`)).length, 0) / 1000;
  console.log(`${name}: ${size.toFixed(0)} kB of ${limit} kB`);
  isOver ||= size > limit;
}
process.exit(isOver ? 1 : 0);
