import { View } from 'react-native';

import { Card } from '@/kit/charts/Card';
import { Bone } from '@/kit/display/Bone';
import { Line, times } from '@/kit/display/skeletonParts';
import { ListingRowsSkeleton } from '@/kit/listing/ListingRowsSkeleton';
import { SPACE } from '@/kit/theme/spacing';
import { useRoomForColumns } from '@/kit/useRoomForColumns';

/** Stands in for a report that loads. */
export function ReportSkeleton() {
  const wide = useRoomForColumns();
  return (
    <View accessibilityLabel="Loading" aria-busy style={{ gap: SPACE.md }}>
      {wide ? (
        <Line gap={SPACE.lg}>
          {times(5, (tile) => (
            <View key={tile} style={{ flex: 1 }}>
              <Bone height={84} radius={14} />
            </View>
          ))}
        </Line>
      ) : (
        <Card gap={12}>
          <Bone width="40%" height={10} />
          <Bone width="60%" height={30} />
          <Bone width="50%" height={10} />
          {times(2, (row) => (
            <Line key={row} gap={8}>
              {times(2, (tile) => (
                <View key={tile} style={{ flex: 1 }}>
                  <Bone height={62} radius={10} />
                </View>
              ))}
            </Line>
          ))}
        </Card>
      )}
      <Card gap={12}>
        <Bone width="35%" height={12} />
        <Bone height={10} />
        {times(3, (row) => (
          <Bone key={row} height={12} />
        ))}
      </Card>
      <Card pad={0}>
        <ListingRowsSkeleton count={5} />
      </Card>
    </View>
  );
}
