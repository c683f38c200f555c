import { notFound } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';

/** Has the backend of local mode answer a request, or one made of it. */
export async function answerAsDevice(
  device: Router,
  context: RouteContext,
  changes: Partial<Pick<RouteContext, 'path' | 'body' | 'query'>> = {},
): Promise<unknown> {
  const asked = { ...context, ...changes };
  const { handler, params } = device.resolve(asked.method, asked.path) ?? notFound('Route');
  return handler({ ...asked, params });
}
