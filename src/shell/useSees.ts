import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';

import { MODULES, type ModuleKey } from './modules';

/** Whether the person may open a module, a sale of the register, or what `docHref` leads to. */
export type Sees = (place: ModuleKey | 'sale' | 'document') => boolean;

export function useSees(): Sees {
  const user = useTerminalAuth((session) => session.user);
  return (place) => {
    if (place === 'sale') return userHasPermission(user, 'pos.transactions.read');
    if (place === 'document') return MODULES[isLocalBackend() ? 'orders' : 'invoices'].show(user);
    return MODULES[place].show(user);
  };
}
