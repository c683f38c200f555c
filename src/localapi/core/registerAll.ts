import type { Router } from './Router';

/** Every route of the local backend. Between equally literal patterns the one registered first wins. */
export function registerAll(router: Router): Router {
  return router;
}
