import { join } from 'node:path';

import { build } from 'esbuild';

import { root } from './run.mjs';

/** Bundles sources of the app with everything that they import, and returns the folder of the bundles. */
export async function bundleForNode(entryPoints, name) {
  // Inside node_modules, so that the packages left out of the bundles are found.
  const folder = join(root, 'node_modules', '.cache', name);
  await build({
    absWorkingDir: root,
    entryPoints,
    outdir: folder,
    outExtension: { '.js': '.mjs' },
    bundle: true,
    packages: 'external',
    platform: 'node',
    format: 'esm',
    resolveExtensions: ['.node.ts', '.ts', '.tsx', '.mjs', '.js', '.json'],
    logLevel: 'warning',
  });
  return folder;
}
