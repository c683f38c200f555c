import { useQuery } from '@tanstack/react-query';

import { queryClient } from '@/client/cache/queryClient';
import { DEVICEK } from '@/client/cache/queryKeys';
import { getOfflineStack } from '@/client/register/offlineStack';

import { readPrinterProfile, savePrinterProfile, type PrinterProfile } from './printerProfile';

/** The printer of this device, or null until one is set up. */
export function usePrinterProfile() {
  return useQuery({
    queryKey: DEVICEK.printerProfile,
    queryFn: async () => readPrinterProfile((await getOfflineStack()).store),
    staleTime: Infinity,
  });
}

/** Every screen that shows the printer sees the new one at once. */
export async function keepPrinterProfile(profile: PrinterProfile): Promise<void> {
  await savePrinterProfile((await getOfflineStack()).store, profile);
  queryClient.setQueryData(DEVICEK.printerProfile, profile);
}
