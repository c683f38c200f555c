import { View } from 'react-native';

import { userDisplayName } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Card } from '@/kit/Card';
import { Button } from '@/kit/controls/Button';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { linesOf, wordWidth } from '@/kit/letters';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { Text } from '@/kit/Text';
import { isLocalBackend } from '@/rules/activeMode';

export function AccountCard() {
  const { user, signOut } = useTerminalAuth();
  const { confirm, confirmSheet } = useConfirm();
  const name = userDisplayName(user);
  const ask = () =>
    confirm({
      title: 'Sign out?',
      subtitle: 'Account',
      message: isLocalBackend()
        ? 'You will need to sign in again to use this device.'
        : 'Queued offline sales stay on this device and sync when the next person signs in.',
      confirmLabel: 'Sign out',
      onConfirm: () => void signOut(),
    });
  return (
    <Card style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12, padding: 14 }}>
      <InitialsBadge name={name} size={44} />
      <View style={{ flex: 1, minWidth: wordWidth(name, 14) }}>
        <Text weight="bold" numberOfLines={linesOf(1)}>
          {name}
        </Text>
        <Text size={12} color="color-text-muted" numberOfLines={linesOf(1)}>
          {[user?.role?.name, user?.email].filter(Boolean).join(' · ')}
        </Text>
      </View>
      <Button size="sm" variant="secondary" label="Sign out" onPress={ask} />
      {confirmSheet}
    </Card>
  );
}
