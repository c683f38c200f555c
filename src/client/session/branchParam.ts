import { useTerminalAuth } from './useTerminalAuth';

/** Reports are about the branch that is current when they are requested. */
export function branchParam(): { branch_id?: string } {
  const { branchId } = useTerminalAuth.getState();
  return branchId ? { branch_id: branchId } : {};
}
