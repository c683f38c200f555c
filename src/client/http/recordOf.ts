import { record, type Untrusted } from '@/rules/wire';

/** The record of a reply, which stands under `data` or is the whole reply. */
export function recordOf<T>(reply: unknown): Untrusted<T> {
  return record(record<{ data: unknown }>(reply).data ?? reply);
}
