import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { currentBranch } from '@/client/session/currentBranch';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Text } from '@/kit/Text';
import { isLocalBackend } from '@/rules/activeMode';

import { AccountButton } from './AccountButton';
import { ConnPill } from './ConnPill';
import { PhoneHeader } from './PhoneHeader';
import { TenantMark } from './TenantMark';
import { useShopName } from './useShopName';

/** Whose shop it is, and who is at work. */
export function HomeHeader({ children }: PropsWithChildren) {
  const shop = useShopName();
  return (
    <PhoneHeader>
      <TenantMark name={shop} size={32} radius={9} />
      <View style={{ flex: 1 }}>
        <Text weight="bold" numberOfLines={1} style={{ letterSpacing: 0.3, textTransform: 'uppercase' }}>
          {shop}
        </Text>
        {!isLocalBackend() && <Place />}
      </View>
      {children}
      <AccountButton />
    </PhoneHeader>
  );
}

/** Which branch of the workspace it is, and whether the server answers. */
function Place() {
  const branch = useTerminalAuth(currentBranch);
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
      {branch !== undefined && (
        <Text size={11.5} color="color-text-muted" numberOfLines={1} style={{ flexShrink: 1 }}>
          {branch}
        </Text>
      )}
      <ConnPill />
    </View>
  );
}
