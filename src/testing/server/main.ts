/*
 * Starts the server for online mode on PORT, or on 8000 without one, and prints how to sign in.
 */
import { startServer } from './startServer';
import { PASSWORD } from './workspaces';

const port = Number(process.env.PORT ?? 8000);
await startServer(port);
console.log(`A server for online mode listens on http://localhost:${port}.
Sign in to any workspace as owner@example.com or cashier@example.com, with "${PASSWORD}".`);
