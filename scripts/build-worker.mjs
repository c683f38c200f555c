// Builds the browser's database worker into public/, from where the app loads it beside its wasm file.
import { copyFileSync, mkdirSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';

import { build } from 'esbuild';

import { root } from './run.mjs';
import { workerBundle } from './workerBundle.mjs';

mkdirSync(join(root, 'public'), { recursive: true });
await build({
  ...workerBundle,
  outfile: 'public/db-worker.js',
  minify: true,
  logLevel: 'warning',
});
copyFileSync(
  createRequire(import.meta.url).resolve('@journeyapps/wa-sqlite/dist/mc-wa-sqlite.wasm'),
  join(root, 'public/db-worker.wasm'),
);
