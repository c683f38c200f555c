import type { AxiosRequestConfig } from 'axios';

import { record } from '@/rules/wire';

import { recordOf } from './recordOf';

declare module 'axios' {
  interface AxiosRequestConfig {
    /** For requests about money: a success without any of these fields comes from somebody else than the server. */
    promised?: readonly string[];
  }
}

/** For a decision whose reply nobody reads. */
export const DONE = { promised: ['message', 'data'] };

/** Whether a reply holds what was asked for. */
export function isAsPromised(reply: unknown, { params, promised }: AxiosRequestConfig): boolean {
  if ('per_page' in record(params)) return holdsList(reply);
  return !promised || promised.some((field) => field in record(reply) || field in recordOf(reply));
}

function holdsList(value: unknown): boolean {
  return Array.isArray(value) || Object.values(record(value)).some(holdsList);
}
