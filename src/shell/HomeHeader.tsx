import type { PropsWithChildren } from 'react';

import { Text } from '@/kit/Text';

import { AccountButton } from './AccountButton';
import { PhoneHeader } from './PhoneHeader';
import { TenantMark } from './TenantMark';
import { useShopName } from './useShopName';

/** Whose shop it is, and who is at work. */
export function HomeHeader({ children }: PropsWithChildren) {
  const shop = useShopName();
  return (
    <PhoneHeader>
      <TenantMark name={shop} size={32} radius={9} />
      <Text weight="bold" numberOfLines={1} style={{ flex: 1, letterSpacing: 0.3, textTransform: 'uppercase' }}>
        {shop}
      </Text>
      {children}
      <AccountButton />
    </PhoneHeader>
  );
}
