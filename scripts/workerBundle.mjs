import { root } from './run.mjs';

/** How the browser's database worker is bundled. */
export const workerBundle = {
  absWorkingDir: root,
  entryPoints: ['src/devicedb/databaseWorker.ts'],
  bundle: true,
  format: 'esm',
  platform: 'browser',
  // Like Metro's platform files: the worker takes x.worker.ts and x.web.ts before x.ts.
  resolveExtensions: ['.worker.ts', '.web.ts', '.ts', '.mjs', '.js'],
};
