import type { Page } from '@playwright/test';

export const ACCOUNT = { email: 'owner@example.com', password: 'secret12' };
export const CASHIER = { ...ACCOUNT, email: 'cashier@example.com' };

const SERVER = `http://localhost:${process.env.JOURNEYS_SERVER_PORT ?? 8000}/v1`;

let workspaces = 0;

/** Each journey signs in to a workspace of its own. Workspaces named "sample…" have goods, customers and sales. */
export function newWorkspace(kind: 'shop' | 'sample' = 'shop'): string {
  workspaces += 1;
  return `${kind}-${process.pid}-${Date.now()}-${workspaces}`;
}

/** On a device that has never been used. */
export async function startOnline(page: Page, workspace = newWorkspace(), account = ACCOUNT): Promise<string> {
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
  await page.getByLabel('Workspace').fill(workspace);
  await signIn(page, account);
  return workspace;
}

export async function signIn(page: Page, { email, password } = ACCOUNT): Promise<void> {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await page.waitForFunction(() => globalThis.shopApi !== undefined);
  await page.getByRole('heading', { name: 'Sign in' }).waitFor({ state: 'hidden' });
}

/** Another device takes over the account. The result changes a record from there. */
export async function signInElsewhere(workspace: string, account = ACCOUNT) {
  const reply = await fetch(`${SERVER}/auth/login`, {
    method: 'POST',
    headers: { 'X-Tenant': workspace },
    body: JSON.stringify({ ...account, force: true }),
  });
  if (!reply.ok) throw new Error(`The server refused the other device: ${reply.status}`);
  const { token } = (await reply.json()) as { token: string };
  const headers = { 'X-Tenant': workspace, Authorization: `Bearer ${token}` };
  return (path: string, changed: object) =>
    fetch(SERVER + path, { method: 'PUT', headers, body: JSON.stringify(changed) });
}
