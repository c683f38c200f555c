import type { Router } from '@/localapi/core/Router';
import { record } from '@/rules/wire';

import { recordFromDevice } from './answerAsDevice';

/** Every workspace has a pre-printed form for its invoices. */
export function registerPrintouts(router: Router, device: Router): void {
  router.get('/settings/tenant', async (context) => {
    const tenant = record((await recordFromDevice(device, context)).data);
    return { data: { ...tenant, has_preprinted_invoice: true } };
  });
}
