import { exportWeb, installPackages } from './run.mjs';

installPackages();
exportWeb('dist');
const { serve } = await import('./serve.mjs');
const url = await serve('dist', Number(process.env.PORT ?? 8080));
console.log(`\nQuorvel Mirelund is ready: ${url}\nStop it with Ctrl+C.`);
