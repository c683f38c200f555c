import { isObject, type JsonObject } from '@/rules/jsonObject';

/** The record of a reply, which stands under `data` or is the whole reply. */
export function recordOf(reply: unknown): JsonObject {
  const record = isObject(reply) ? (reply.data ?? reply) : null;
  return isObject(record) ? record : {};
}
