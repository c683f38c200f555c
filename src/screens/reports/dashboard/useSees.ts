import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { MODULES } from '@/shell/modules';

import type { Sees } from './destinations';

export function useSees(): Sees {
  const user = useTerminalAuth((session) => session.user);
  return (module) => MODULES[module].show(user);
}
