// `node scripts/server.mjs` stands in for the server of online mode, on port 8000 or the one that PORT names.
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

import { bundleForNode } from './bundleForNode.mjs';

const folder = await bundleForNode(['src/testing/server/main.ts'], 'server');
await import(pathToFileURL(join(folder, 'main.mjs')).href);
