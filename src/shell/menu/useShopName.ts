import { useTerminalAuth } from '@/client/session/useTerminalAuth';

export function useShopName(): string {
  return useTerminalAuth(({ user }) => user?.tenant.name) || 'Quorvel';
}
