// `node scripts/bench.mjs [NAME…]` runs the files of bench/, or the named ones, in Node. What they share lies in bench/tools/.
import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { pathToFileURL } from 'node:url';

import { bundleForNode } from './bundleForNode.mjs';
import { findChromium, root } from './run.mjs';

process.env.CHROMIUM = findChromium() ?? 'chromium';

const known = readdirSync(join(root, 'bench'))
  .filter((file) => file.endsWith('.ts'))
  .map((file) => basename(file, '.ts'));
const wanted = process.argv.length > 2 ? process.argv.slice(2) : known;
const unknown = wanted.filter((name) => !known.includes(name));
if (unknown.length > 0) {
  console.error(`bench/ has no ${unknown.join(', ')}. It has: ${known.join(', ')}.`);
  process.exit(1);
}

const folder = await bundleForNode(
  wanted.map((name) => `bench/${name}.ts`),
  'bench',
);

console.log(''.padEnd(48) + ['time', 'floor', 'ratio'].map((title) => title.padStart(12)).join(''));
for (const name of wanted) await import(pathToFileURL(join(folder, `${name}.mjs`)).href);
