import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { keepWork, keptMap, ownName } from '@/client/session/keptWork';
import { record, str } from '@/rules/wire';

export interface NewSecret {
  current: string;
  next: string;
  confirmation: string;
  /** The code that the server has sent by e-mail to confirm the change. A device asks for none. */
  otp: string;
}

export async function updateName({ first, last }: { first: string; last: string }): Promise<void> {
  await api.put(EP.AUTH.PROFILE_NAME, { first_name: first.trim(), last_name: last.trim() });
}

type Purpose = 'email' | 'password';

/**
 * Where each person had a code sent for each purpose, until it is used. It is read in another app, for which a phone may
 * end this one.
 */
export const sentCodes = keptMap('codes', (sentTo): sentTo is string => typeof sentTo === 'string');

/** Has a code sent by e-mail, and returns the address. */
export async function requestOtp(purpose: Purpose): Promise<string> {
  const { data } = await api.post<unknown>(EP.AUTH.PROFILE_OTP, { purpose });
  const sentTo = str(record<{ sent_to: string }>(data).sent_to) ?? 'your email';
  sentCodes.set(ownName(purpose), sentTo);
  keepWork();
  return sentTo;
}

function forgetCode(purpose: Purpose): void {
  sentCodes.delete(ownName(purpose));
  keepWork();
}

export async function updateEmail({ email, otp }: { email: string; otp: string }): Promise<void> {
  await api.put(EP.AUTH.PROFILE_EMAIL, { email: email.trim(), otp });
  forgetCode('email');
}

/** In local mode this is also how a PIN is changed. */
export async function updatePassword({ current, next, confirmation, otp }: NewSecret): Promise<void> {
  await api.put(EP.AUTH.PROFILE_PASSWORD, {
    current_password: current,
    password: next,
    password_confirmation: confirmation,
    ...(otp && { otp }),
  });
  forgetCode('password');
}
