import { View } from 'react-native';

import { userDisplayName } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Card } from '@/kit/Card';
import { Button } from '@/kit/controls/Button';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { linesOf, wordWidth } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useSignOut } from '@/shell/useSignOut';

export function AccountCard() {
  const user = useTerminalAuth((session) => session.user);
  const { askToSignOut, signOutSheet } = useSignOut('Sign out?');
  const name = userDisplayName(user);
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
      <Button size="sm" variant="secondary" label="Sign out" onPress={askToSignOut} />
      {signOutSheet}
    </Card>
  );
}
