import { useQuery } from '@tanstack/react-query';

import { queryClient } from '@/client/cache/queryClient';
import { SETTINGSK } from '@/client/cache/queryKeys';
import { useWrite } from '@/client/cache/useWrite';

import { fetchLoyalty, loyaltyBody, mapLoyalty, saveLoyalty, type LoyaltyForm } from './loyaltySettings';

export function useLoyaltyConfig() {
  return useQuery({ queryKey: SETTINGSK.loyalty, queryFn: fetchLoyalty, staleTime: 30_000 });
}

export function useSaveLoyalty() {
  return useWrite(
    async (form: LoyaltyForm) => {
      await saveLoyalty(form);
      queryClient.setQueryData(SETTINGSK.loyalty, mapLoyalty(loyaltyBody(form)));
    },
    [SETTINGSK.loyalty],
    'Loyalty settings saved',
  );
}
