import { queryClient } from '@/client/cache/queryClient';
import { DEVICEK } from '@/client/cache/queryKeys';

import { drainNow } from './offlineSales';
import { catalog, renewOfflineStack } from './offlineStack';

/** Gives the register a new database in the place of its damaged one, and fills it without making anybody wait. */
export async function repairRegister(): Promise<void> {
  await renewOfflineStack();
  void catalog.storeAnew();
  // An upload that has begun with the old database fails there.
  void drainNow().then(drainNow);
  for (const queryKey of [DEVICEK.printerProfile, DEVICEK.orderHeaderChoice]) {
    void queryClient.invalidateQueries({ queryKey });
  }
}
