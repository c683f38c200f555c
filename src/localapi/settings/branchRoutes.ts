import { getStoreSettings } from '@/devicedb/storeSettings';
import { pageParams, paginate } from '@/localapi/core/params';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { localBranch } from '@/localapi/people/localIdentity';

export function registerBranches(router: Router): void {
  router.get('/admin/branches', listBranches);
}

/** A local device has one branch, whichever is requested. */
async function listBranches({ db, query }: RouteContext) {
  const { page, perPage } = pageParams(query, 20);
  const branch = localBranch(await getStoreSettings(db));
  return paginate([{ ...branch, code: 'MAIN', is_main: true, is_active: true, users_count: 0 }], 1, page, perPage);
}
