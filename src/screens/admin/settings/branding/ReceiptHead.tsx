import { View } from 'react-native';

import type { TenantSettings } from '@/client/settings/tenantSettings';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { StoredPicture } from '@/kit/display/StoredPicture';
import { linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

const MARK = { size: 40, radius: 8 };

/** The saved shop, drawn like the head of a receipt. */
export function ReceiptHead({ tenant }: { tenant: TenantSettings }) {
  const colors = useThemeColors();
  const { name, tagline, logoUrl } = tenant;
  const letters = <InitialsBadge {...MARK} solid name={name || 'Q'} />;
  return (
    <View style={{ gap: 6 }}>
      <View
        style={{
          gap: 10,
          padding: 14,
          borderRadius: 10,
          borderWidth: 1,
          borderColor: colors['color-border-strong'],
          backgroundColor: colors['color-surface-raised'],
        }}
      >
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: 10 }}>
          {logoUrl ? <StoredPicture {...MARK} address={logoUrl} fallback={letters} /> : letters}
          <View style={{ flex: 1 }}>
            <Text weight="bold" numberOfLines={linesOf(1)}>
              {name}
            </Text>
            {tagline !== '' && (
              <Text size={12} color="color-text-muted" numberOfLines={linesOf(1)}>
                {tagline}
              </Text>
            )}
          </View>
        </View>
        <View style={{ borderTopWidth: 1, borderStyle: 'dashed', borderColor: colors['color-border-strong'] }} />
        <Text size={12} color="color-text-muted">
          {contactLine(tenant) || 'Add an address and phone in Company profile'}
        </Text>
      </View>
      <Text size={11.5} color="color-text-muted" style={{ textAlign: 'center' }}>
        Sample receipt header
      </Text>
    </View>
  );
}

function contactLine({ address, city, phone }: TenantSettings): string {
  return [[address, city].filter(Boolean).join(', '), phone].filter(Boolean).join(' · ');
}
