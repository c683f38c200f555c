/*
 * Shows a notice inside the online frame, under the title of the module that the current path
 * belongs to.
 */
import { usePathname } from 'expo-router';

import { EmptyState } from '@/kit/EmptyState';
import { MODULES } from '@/shell/modules';
import { isModuleActive } from '@/shell/navigation';
import { OnlineScreen } from '@/shell/OnlineScreen';

/** Stands at every path whose own screen is still to come. */
export function NotBuiltScreen() {
  const path = usePathname();
  // The first match in the order of `MODULES` wins. A path that no module claims leaves the title
  // empty.
  const module = Object.values(MODULES).find((candidate) => isModuleActive(candidate, path));
  return (
    <OnlineScreen title={module?.label ?? ''} home={path === '/online/dashboard'}>
      <EmptyState title="Not built yet" subtitle="This page comes with a later version of the app." />
    </OnlineScreen>
  );
}
