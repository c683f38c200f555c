import { useRouter } from 'expo-router';

import { MODULES, type ModuleKey } from '@/shell/modules';
import { openModule } from '@/shell/openModule';
import { useSees } from '@/shell/useSees';

/** A card's way to the module with all of it, for who may open that. */
export function useModuleAction(module: ModuleKey, label: string) {
  const router = useRouter();
  const sees = useSees();
  return sees(module) ? { label, onPress: () => openModule(router, MODULES[module]) } : undefined;
}
