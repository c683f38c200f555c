import Plus from 'lucide-react-native/icons/plus';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { userHasAll, type Needs } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ActionButton } from '@/kit/controls/ActionButton';

export interface AddButtonProps {
  label: string;
  onPress: () => void;
  /** People without this permission don't see the button. */
  needs?: Needs;
  /** What the button opens can be filled in without a connection. */
  offline?: boolean;
}

/** The button above a list that adds a record. */
export function AddButton({ label, onPress, needs, offline = false }: AddButtonProps) {
  const connected = useSyncStatus(({ online }) => online);
  const allowed = useTerminalAuth(({ user }) => userHasAll(user, needs));
  if (!allowed) return null;
  return (
    <ActionButton variant="primary" icon={Plus} label={label} disabled={!offline && !connected} onPress={onPress} />
  );
}
