import { ScrollView, View } from 'react-native';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Card } from '@/kit/Card';
import { Text } from '@/kit/Text';
import { appVersion } from '@/platform/appVersion';
import { isLocalBackend } from '@/rules/activeMode';

import { AccountCard } from './AccountCard';
import { GROUPS, visiblePages } from './pages';
import { SettingsRow } from './SettingsRow';

/** The settings of a phone: who is signed in, and a row for every page. */
export function SettingsIndex() {
  const { user, terminal, branchId } = useTerminalAuth();
  const branch = isLocalBackend() ? undefined : user?.branches.find(({ id }) => id === branchId)?.name;
  return (
    <ScrollView contentContainerStyle={{ gap: 14, padding: 14, paddingBottom: 28 }}>
      <AccountCard />
      {GROUPS.map(({ key, kicker, note }) => (
        <View key={key} style={{ gap: 6 }}>
          <View style={{ flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: 4 }}>
            <Text size={11} weight="bold" color="color-text-muted" accessibilityRole="header">
              {kicker}
            </Text>
            <Text size={11} color="color-text-muted">
              {note}
            </Text>
          </View>
          <Card>
            {visiblePages()
              .filter(({ group }) => group === key)
              .map((page, index) => (
                <SettingsRow key={page.key} page={page} first={index === 0} />
              ))}
          </Card>
        </View>
      ))}
      <Text size={11.5} color="color-text-muted" style={{ textAlign: 'center' }}>
        {['Quorvel Mirelund', appVersion, terminal?.name, branch].filter(Boolean).join(' · ')}
      </Text>
    </ScrollView>
  );
}
