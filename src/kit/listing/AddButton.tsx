import Plus from 'lucide-react-native/icons/plus';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { userHasAll, type Needs } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ActionButton } from '@/kit/controls/ActionButton';

export interface AddButtonProps {
  label: string;
  onPress: () => void;
  /** Without this permission there is no button. */
  needs?: Needs;
  /** What it opens can be filled in without a connection. */
  offline?: boolean;
}

/** Begins something new, at the head of a list. */
export function AddButton({ label, onPress, needs, offline = false }: AddButtonProps) {
  const connected = useSyncStatus(({ online }) => online);
  const allowed = useTerminalAuth(({ user }) => userHasAll(user, needs));
  if (!allowed) return null;
  return (
    <ActionButton variant="primary" icon={Plus} label={label} disabled={!offline && !connected} onPress={onPress} />
  );
}
