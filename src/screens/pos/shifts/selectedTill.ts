import type { TerminalRef } from '@/client/session/storedSession';

/** The requested till, or the only one there is. */
export function selectedTill(tills: readonly TerminalRef[], wantedId: string | undefined): TerminalRef | undefined {
  return tills.find(({ id }) => id === wantedId) ?? (tills.length === 1 ? tills[0] : undefined);
}
