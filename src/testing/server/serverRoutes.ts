import { Router } from '@/localapi/core/Router';
import { registerAll } from '@/localapi/registerAll';

/** What a server answers otherwise than a device does comes first, and so it wins. */
export function serverRoutes(): Router {
  const router = new Router();
  return registerAll(router);
}
