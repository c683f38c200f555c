import type { Router } from '@/localapi/core/Router';
import { record } from '@/rules/wire';

import { answerAsDevice } from './answerAsDevice';

/** Every workspace has a pre-printed form for its invoices. */
export function registerPrintouts(router: Router, device: Router): void {
  router.get('/settings/tenant', async (context) => {
    const tenant = record(record(await answerAsDevice(device, context)).data);
    return { data: { ...tenant, has_preprinted_invoice: true } };
  });
}
