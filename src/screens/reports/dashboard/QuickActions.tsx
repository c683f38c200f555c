import { useRouter } from 'expo-router';
import { View } from 'react-native';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { IconTile } from '@/kit/display/IconTile';
import { TileRows } from '@/kit/display/TileRows';
import { useShellLayout } from '@/kit/shellLayout';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { CountBadge } from '@/shell/CountBadge';
import { moduleNote } from '@/shell/moduleNote';
import { MODULES } from '@/shell/modules';
import { openModule } from '@/shell/openModule';
import { useApprovalBadge } from '@/shell/useApprovalBadge';

import { Card } from './Card';
import { visibleActions, type QuickAction } from './visibleActions';

/** What a day in the shop begins with. Without figures beside it, the card has the whole width. */
export function QuickActions({ alone }: { alone: boolean }) {
  const user = useTerminalAuth((session) => session.user);
  const { tablet } = useShellLayout();
  const approvals = useApprovalBadge();
  return (
    <Card title="Quick Actions" basis={tablet && !alone ? 280 : '100%'}>
      <TileRows perRow={tablet && alone ? 3 : 2}>
        {visibleActions(user).map((action) => (
          <ActionTile key={action.module} action={action} waiting={action.module === 'approvals' ? approvals : 0} />
        ))}
      </TileRows>
    </Card>
  );
}

function ActionTile({ action, waiting }: { action: QuickAction; waiting: number }) {
  const { label, sub, icon, href } = action;
  const module = MODULES[action.module];
  const router = useRouter();
  const colors = useThemeColors();
  const lines = linesOf(1);
  return (
    <Tappable
      accessibilityLabel={label}
      also={[moduleNote(module, waiting), sub]}
      onPress={() => (href ? router.push(href) : openModule(router, module))}
      style={{
        flexGrow: 1,
        gap: 4,
        paddingVertical: 9,
        paddingHorizontal: 7,
        borderRadius: 10,
        borderWidth: 1,
        borderColor: colors['color-border'],
        backgroundColor: colors['color-surface-raised'],
      }}
    >
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 5 }}>
        <IconTile icon={icon ?? module.icon} tone={module.tone} size={24} radius={7} />
        <Text size={12} weight="semibold" numberOfLines={lines} style={{ flex: 1 }}>
          {label}
        </Text>
      </View>
      <Text size={11} color="color-text-muted" numberOfLines={lines}>
        {sub}
      </Text>
      {waiting > 0 && <CountBadge count={waiting} style={{ position: 'absolute', top: -5, right: -5 }} />}
    </Tappable>
  );
}
