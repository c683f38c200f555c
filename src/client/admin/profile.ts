import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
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

/** Has a code sent by e-mail, and returns the address. */
export async function requestOtp(purpose: 'email' | 'password'): Promise<string> {
  const { data } = await api.post<unknown>(EP.AUTH.PROFILE_OTP, { purpose });
  return str(record<{ sent_to: string }>(data).sent_to) ?? 'your email';
}

export async function updateEmail({ email, otp }: { email: string; otp: string }): Promise<void> {
  await api.put(EP.AUTH.PROFILE_EMAIL, { email: email.trim(), otp });
}

/** In local mode this is also how a PIN is changed. */
export async function updatePassword({ current, next, confirmation, otp }: NewSecret): Promise<void> {
  await api.put(EP.AUTH.PROFILE_PASSWORD, {
    current_password: current,
    password: next,
    password_confirmation: confirmation,
    ...(otp && { otp }),
  });
}
