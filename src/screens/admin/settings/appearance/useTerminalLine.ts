import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';

/** Which till this is, and in which branch of a workspace on a server. */
export function useTerminalLine(): string {
  const { user, terminal, branchId } = useTerminalAuth();
  if (isLocalBackend()) return terminal?.name ?? 'This device';
  const branch = user?.branches.find(({ id }) => id === branchId)?.name;
  return [terminal?.name, branch].filter(Boolean).join(' · ');
}
