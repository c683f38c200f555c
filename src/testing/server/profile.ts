import { signedIn } from '@/localapi/core/guards';
import { invalid } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { text } from '@/rules/wire';

import { savePassword, verifyPassword } from './people';
import { endSessions } from './sessions';
import { emailOf, findAccount } from './workspaces';

/** The latest code of each user for each purpose. */
const codes = new Map<string, string>();

export function registerProfile(router: Router): void {
  router.post('/auth/profile/otp', sendCode);
  router.get('/auth/profile/otp', readCode);
  router.put('/auth/profile/email', changeEmail);
  router.put('/auth/profile/password', changePassword);
}

async function sendCode(context: RouteContext) {
  const { id } = signedIn(context);
  const purpose = text(context.body.purpose);
  const address = await emailOf(context, id);
  const code = String(Math.floor(Math.random() * 1_000_000)).padStart(6, '0');
  codes.set(`${id} ${purpose}`, code);
  console.log(`To ${address}: your code for a new ${purpose} is ${code}.`);
  return { sent_to: address };
}

/** Replaces the e-mail, for journeys. */
function readCode(context: RouteContext) {
  return { code: codes.get(`${signedIn(context).id} ${text(context.query.purpose)}`) ?? null };
}

async function changeEmail(context: RouteContext) {
  const { id } = signedIn(context);
  const email = text(context.body.email).trim().toLowerCase();
  if (!email.includes('@')) invalid('email', 'The email must be a valid email address.');
  if (await findAccount(context, email)) invalid('email', 'The email has already been taken.');
  spendCode(context, 'email');
  await context.db.run('UPDATE server_accounts SET email = ? WHERE user_id = ?', [email, id]);
  endSessions(id);
  return { message: 'Email updated.' };
}

async function changePassword(context: RouteContext) {
  const { id } = signedIn(context);
  const password = text(context.body.password);
  if (!(await verifyPassword(context.db, id, text(context.body.current_password)))) {
    invalid('current_password', 'Current password is incorrect.');
  }
  if (password.length < 8) invalid('password', 'The password must be at least 8 characters.');
  spendCode(context, 'password');
  await savePassword(context.db, id, password);
  return { message: 'Password updated.' };
}

function spendCode(context: RouteContext, purpose: string): void {
  const key = `${signedIn(context).id} ${purpose}`;
  if (codes.get(key) !== context.body.otp) invalid('otp', 'The verification code is wrong or has expired.');
  codes.delete(key);
}
