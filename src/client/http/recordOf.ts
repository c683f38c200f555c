import { record, type Untrusted } from '@/rules/wire';

/** The record in a reply, which is either under `data` or the whole reply. */
export function recordOf<T>(reply: unknown): Untrusted<T> {
  return record(record<{ data: unknown }>(reply).data ?? reply);
}
