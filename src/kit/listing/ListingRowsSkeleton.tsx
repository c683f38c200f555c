import { View } from 'react-native';

import { Bone } from '@/kit/display/Bone';
import { useThemeColor } from '@/kit/theme/tokens';

export function ListingRowsSkeleton({ count = 8 }: { count?: number }) {
  const divider = useThemeColor('color-divider');
  return (
    <View style={{ flex: 1, overflow: 'hidden' }}>
      {Array.from({ length: count }, (_, index) => (
        <View
          key={index}
          style={{
            minHeight: 62,
            flexDirection: 'row',
            alignItems: 'center',
            gap: 12,
            paddingHorizontal: 14,
            borderBottomWidth: 1,
            borderBottomColor: divider,
          }}
        >
          <Bone width={36} height={36} radius={18} />
          <View style={{ flex: 1, gap: 8 }}>
            <Bone width="55%" height={12} />
            <Bone width="35%" height={10} />
          </View>
          <Bone width={54} height={12} />
        </View>
      ))}
    </View>
  );
}
