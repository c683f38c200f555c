import { useQuery } from '@tanstack/react-query';

import { queryClient } from '@/client/cache/queryClient';
import { DEVICEK } from '@/client/cache/queryKeys';
import type { Edited } from '@/client/http/putChanges';
import { getOfflineStack } from '@/client/register/offlineStack';

import {
  readOrderHeaderChoice,
  readPrinterProfile,
  saveOrderHeaderChoice,
  savePrinterProfile,
  type PrinterProfile,
} from './printerProfile';

/** The printer of this device, or null until one is set up. */
export function usePrinterProfile() {
  return useQuery({
    queryKey: DEVICEK.printerProfile,
    queryFn: async () => readPrinterProfile((await getOfflineStack()).store),
    staleTime: Infinity,
  });
}

/** Every screen that shows the printer sees the new one at once. */
export async function keepPrinterProfile(form: Edited<PrinterProfile>): Promise<void> {
  const profile = { ...form, opened: undefined };
  await savePrinterProfile((await getOfflineStack()).store, profile);
  queryClient.setQueryData(DEVICEK.printerProfile, profile);
}

/** Whether the cashier chooses the header when an order is printed. */
export function useOrderHeaderChoice() {
  return useQuery({
    queryKey: DEVICEK.orderHeaderChoice,
    queryFn: async () => readOrderHeaderChoice((await getOfflineStack()).store),
    staleTime: Infinity,
  });
}

/** The switch shows the new value at once. */
export async function keepOrderHeaderChoice(offered: boolean): Promise<void> {
  queryClient.setQueryData(DEVICEK.orderHeaderChoice, offered);
  await saveOrderHeaderChoice((await getOfflineStack()).store, offered);
}
