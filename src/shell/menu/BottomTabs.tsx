import { useRouter } from 'expo-router';
import { PixelRatio, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useBelowNotices } from '@/kit/sheets/useBelowNotices';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { CountBadge } from './CountBadge';
import { GROUPS, type ShellGroup } from './groups';
import { groupOfPath, hrefOfGroup } from './navigation';
import { startAt } from './startAt';
import { useApprovalBadge } from './useApprovalBadge';

/** How far the register's icon extends above the bar. That part takes touches as well. */
const RAISED = 22;

/** The phone's main navigation. The hubs behind the tabs show what the user may open. */
export function BottomTabs({ path }: { path: string }) {
  const router = useRouter();
  const colors = useThemeColors();
  const { bottom } = useSafeAreaInsets();
  const approvals = useApprovalBadge();
  const belowNotices = useBelowNotices();
  const current = groupOfPath(path);
  return (
    <View
      ref={belowNotices}
      role="navigation"
      pointerEvents="box-none"
      style={{ flexDirection: 'row', alignItems: 'flex-end', marginTop: -RAISED, paddingBottom: bottom }}
    >
      <View
        style={{
          position: 'absolute',
          top: RAISED,
          right: 0,
          bottom: 0,
          left: 0,
          borderTopWidth: 1,
          borderTopColor: colors['color-border'],
          backgroundColor: colors['color-surface'],
        }}
      />
      {GROUPS.map((group) => (
        <Tab
          key={group.id}
          group={group}
          selected={group.id === current}
          waiting={group.id === 'manage' ? approvals : 0}
          onPress={() => startAt(router, hrefOfGroup(group.id))}
        />
      ))}
    </View>
  );
}

interface TabProps {
  group: ShellGroup;
  selected: boolean;
  waiting: number;
  onPress: () => void;
}

function Tab({ group: { id, label, icon }, selected, waiting, onPress }: TabProps) {
  const raised = id === 'register';
  const Mark = raised ? RaisedIcon : PillIcon;
  return (
    <Tappable
      accessibilityLabel={label}
      also={waiting > 0 ? [`${waiting} waiting`] : undefined}
      chosen={selected}
      onPress={onPress}
      feedback={{ opacity: 0.7 }}
      style={{
        flex: 1,
        minHeight: raised ? 56 + RAISED : 56,
        alignItems: 'center',
        justifyContent: 'flex-end',
        paddingBottom: 6,
      }}
    >
      <Mark icon={icon} selected={selected} />
      <Text
        size={11}
        weight={selected ? 'bold' : 'medium'}
        color={selected ? 'color-brand-strong' : 'color-text-muted'}
        numberOfLines={1}
        adjustsFontSizeToFit={PixelRatio.getFontScale() > 1}
        maxFontSizeMultiplier={1.1}
      >
        {label}
      </Text>
      {waiting > 0 && <CountBadge count={waiting} style={{ position: 'absolute', top: 2, left: '55%' }} />}
    </Tappable>
  );
}

interface MarkProps {
  icon: ShellGroup['icon'];
  selected: boolean;
}

function PillIcon({ icon: Icon, selected }: MarkProps) {
  const colors = useThemeColors();
  return (
    <View
      style={{
        width: 52,
        height: 30,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: 15,
        backgroundColor: selected ? colors['color-brand-soft'] : 'transparent',
      }}
    >
      <Icon size={20} color={selected ? colors['color-brand-strong'] : colors['color-text-muted']} />
    </View>
  );
}

/** Shops open the register more often than anything else. */
function RaisedIcon({ icon: Icon }: MarkProps) {
  const colors = useThemeColors();
  return (
    <View
      style={{
        width: 50,
        height: 50,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: 16,
        borderWidth: 3,
        borderColor: colors['color-surface'],
        backgroundColor: colors['color-brand'],
        boxShadow: '0 4px 10px rgba(0,0,0,0.18)',
      }}
    >
      <Icon size={22} color={colors['color-brand-contrast']} />
    </View>
  );
}
