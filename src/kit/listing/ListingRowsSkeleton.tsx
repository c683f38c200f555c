import { View } from 'react-native';

import { Bone } from '@/kit/display/Bone';
import { Line, times } from '@/kit/display/skeletonParts';
import { useThemeColor } from '@/kit/theme/tokens';

export function ListingRowsSkeleton({ count = 8, label = 'Loading' }: { count?: number; label?: string }) {
  const divider = useThemeColor('color-divider');
  return (
    <View accessibilityLabel={label} aria-busy style={{ flex: 1, overflow: 'hidden' }}>
      {times(count, (row) => (
        <Line
          key={row}
          style={{ minHeight: 62, paddingHorizontal: 14, borderBottomWidth: 1, borderBottomColor: divider }}
        >
          <Bone width={36} height={36} radius={18} />
          <View style={{ flex: 1, gap: 8 }}>
            <Bone width="55%" height={12} />
            <Bone width="35%" height={10} />
          </View>
          <Bone width={54} height={12} />
        </Line>
      ))}
    </View>
  );
}
