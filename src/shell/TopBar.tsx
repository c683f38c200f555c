import { usePathname } from 'expo-router';
import { View } from 'react-native';

import { userDisplayName } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColors } from '@/kit/theme/tokens';

import { BellButton } from './BellButton';
import { GlobalSearch } from './search/GlobalSearch';
import { useShellUi } from './shellUi';
import { SupportButton } from './SupportButton';
import { ThemeToggle } from './ThemeToggle';

/** Stands over every screen on tablets. */
export function TopBar() {
  const colors = useThemeColors();
  return (
    <View
      style={{
        minHeight: 56,
        flexDirection: 'row',
        alignItems: 'center',
        gap: SPACE.xs,
        paddingHorizontal: SPACE.lg,
        borderBottomWidth: 1,
        borderBottomColor: colors['color-border'],
        backgroundColor: colors['color-shell'],
      }}
    >
      {/* It closes when another page opens. */}
      <GlobalSearch key={usePathname()} />
      <View style={{ flexGrow: 1 }} />
      <SupportButton size={36} />
      <BellButton size={36} />
      <ThemeToggle size={36} />
      <View
        style={{ width: 1, height: 24, marginHorizontal: SPACE.sm, backgroundColor: colors['color-border-strong'] }}
      />
      <AccountChip />
    </View>
  );
}

function AccountChip() {
  const user = useTerminalAuth((session) => session.user);
  const setSheet = useShellUi((ui) => ui.setSheet);
  const name = userDisplayName(user);
  const role = user?.role?.name || (user?.is_tenant_admin ? 'Owner' : '');
  return (
    <Tappable
      accessibilityLabel="Account"
      also={[name, role]}
      hitSlop={6}
      onPress={() => setSheet('account')}
      style={{ flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 10 }}
    >
      <InitialsBadge name={name} size={32} solid />
      <View style={{ flexShrink: 1 }}>
        <Text size={13} weight="semibold" numberOfLines={1}>
          {name}
        </Text>
        {role !== '' && (
          <Text size={11} color="color-text-muted" numberOfLines={1}>
            {role}
          </Text>
        )}
      </View>
    </Tappable>
  );
}
