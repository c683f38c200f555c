import { notFound, Reply } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { JsonObject } from '@/rules/jsonObject';
import { record } from '@/rules/wire';

/** Lets the backend of local mode answer a request, or a modified version of it. */
export async function answerAsDevice(
  device: Router,
  context: RouteContext,
  changes: Partial<Pick<RouteContext, 'path' | 'body' | 'query'>> = {},
): Promise<unknown> {
  const asked = { ...context, ...changes };
  const { handler, params } = device.resolve(asked.method, asked.path) ?? notFound('Route');
  return handler({ ...asked, params });
}

/** The same, for callers that modify the answer. */
export async function recordFromDevice(...request: Parameters<typeof answerAsDevice>): Promise<JsonObject> {
  return recordIn(await answerAsDevice(...request));
}

export function recordIn(answer: unknown): JsonObject {
  return record(answer instanceof Reply ? answer.data : answer);
}
