import { View } from 'react-native';

import { Bone } from '@/kit/display/Bone';
import { Line, times } from '@/kit/display/skeletonParts';

export function DrawerSkeleton() {
  return (
    <>
      <View style={{ gap: 8 }}>
        <Bone width={64} height={10} />
        <Bone width={140} height={14} />
        <Bone width={100} height={12} />
      </View>
      <View style={{ gap: 16 }}>
        <Bone width={44} height={10} />
        {times(3, (row) => (
          <Line key={row}>
            <View style={{ flex: 1, gap: 7 }}>
              <Bone width="70%" height={13} />
              <Bone width="35%" height={10} />
            </View>
            <Bone width={46} height={13} />
          </Line>
        ))}
      </View>
      <View style={{ gap: 12 }}>
        {times(3, (row) => (
          <Line key={row} style={{ justifyContent: 'space-between' }}>
            <Bone width={70} height={12} />
            <Bone width={64} height={12} />
          </Line>
        ))}
      </View>
    </>
  );
}
