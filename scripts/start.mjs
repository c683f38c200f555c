import { exportWeb } from './run.mjs';
import { serve } from './serve.mjs';

const port = Number(process.env.PORT ?? 8080);
// Before the build, so that a taken port shows at once. Requests wait until the build is done.
const url = await serve('dist', port).catch(() => {
  console.error(`Port ${port} is taken. Name another one: PORT=${port + 1} npm start`);
  process.exit(1);
});
exportWeb('dist');
console.log(`\nQuorvel Mirelund is ready: ${url}\nStop it with Ctrl+C.`);
