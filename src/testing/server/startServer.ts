import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';

import { AxiosHeaders } from 'axios';

import { getSessionUser } from '@/localapi/people/users';

import { knownBranches } from './branches';
import { createServerAdapter } from './createServerAdapter';
import { storedFile, withServerAddresses } from './pictures';
import { sessionOf, signIn, signOut, type Answer } from './sessions';
import { DEVICES } from './supportChat';
import { openWorkspace } from './workspaces';

const PREFIX = '/v1';

/** The app in a browser has another address. A wildcard doesn't cover "Authorization". */
const ALLOWED = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': '*, authorization',
  'access-control-allow-methods': 'GET, POST, PUT, PATCH, DELETE',
  'access-control-max-age': '600',
};

/** Stands in for the server of online mode: the backend of local mode over HTTP, with a database for each workspace. */
export function startServer(port: number): Promise<Server> {
  const server = createServer((request, response) => {
    if (request.method === 'OPTIONS') {
      response.writeHead(204, ALLOWED).end();
      return;
    }
    void respond(request, response);
  });
  return new Promise((resolve, reject) => {
    server.on('error', reject);
    server.listen(port, '127.0.0.1', () => resolve(server));
  });
}

async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const file = storedFile(request.url ?? '');
  if (file) {
    response.writeHead(200, { ...ALLOWED, 'content-type': file.type }).end(Buffer.from(await file.arrayBuffer()));
    return;
  }
  const [status, body] = await answer(request).catch((error: unknown): Answer => {
    console.error(error);
    return [500, { message: 'Server Error' }];
  });
  // Tables for spreadsheets are files, everything else is JSON.
  const [type, text] = typeof body === 'string' ? ['text/csv', body] : ['application/json', JSON.stringify(body)];
  const reply = withServerAddresses(text, `http://${request.headers.host}`);
  response.writeHead(status, { ...ALLOWED, 'content-type': type }).end(reply);
}

async function answer(request: IncomingMessage): Promise<Answer> {
  const url = (request.url ?? '').replace(PREFIX, '');
  if (url === '/up') return [200, { message: 'OK' }];
  const fromDevice = url.startsWith('/support/') && !request.headers['x-tenant'];
  const name = fromDevice ? DEVICES : String(request.headers['x-tenant'] ?? '');
  if (!/^[a-z0-9-]+$/.test(name)) return [422, { message: 'Workspace not found.' }];
  const { authorization } = request.headers;
  const data = await readBody(request);
  if (url === '/auth/login') return signIn(await openWorkspace(name), typeof data === 'string' ? data : '');
  if (url === '/auth/logout') return signOut(authorization);

  const session = sessionOf(authorization);
  if (!fromDevice && session?.workspace !== name) return [401, { message: 'Unauthenticated.' }];
  const { db } = await openWorkspace(name);
  const user = session && (await getSessionUser(db, session.userId));
  if (user?.isActive === false) return [401, { message: 'Unauthenticated.' }];
  const branch = request.headers['x-branch-id'];
  if (branch && (await knownBranches(db, [branch])).length === 0) return [403, { message: 'This branch is gone.' }];
  const adapter = createServerAdapter(db, () => user);
  const headers = new AxiosHeaders(request.headers as Record<string, string>);
  const reply = await adapter({ url, method: request.method, headers, data, validateStatus: () => true });
  return [reply.status, reply.data];
}

async function readBody(request: IncomingMessage) {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  const body = Buffer.concat(chunks);
  const type = request.headers['content-type'] ?? '';
  if (!type.startsWith('multipart/')) return body.toString();
  return new Response(body, { headers: { 'content-type': type } }).formData();
}
