import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';

export interface NewSecret {
  current: string;
  next: string;
  confirmation: string;
}

export async function updateName({ first, last }: { first: string; last: string }): Promise<void> {
  await api.put(EP.AUTH.PROFILE_NAME, { first_name: first.trim(), last_name: last.trim() });
}

/** In local mode also the way to a new PIN. */
export async function updatePassword({ current, next, confirmation }: NewSecret): Promise<void> {
  await api.put(EP.AUTH.PROFILE_PASSWORD, {
    current_password: current,
    password: next,
    password_confirmation: confirmation,
  });
}
