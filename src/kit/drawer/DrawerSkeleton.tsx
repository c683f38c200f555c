import { View } from 'react-native';

import { Bone } from '@/kit/display/Bone';

const THREE = [0, 1, 2];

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
        {THREE.map((row) => (
          <View key={row} style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
            <View style={{ flex: 1, gap: 7 }}>
              <Bone width="70%" height={13} />
              <Bone width="35%" height={10} />
            </View>
            <Bone width={46} height={13} />
          </View>
        ))}
      </View>
      <View style={{ gap: 12 }}>
        {THREE.map((row) => (
          <View key={row} style={{ flexDirection: 'row', justifyContent: 'space-between' }}>
            <Bone width={70} height={12} />
            <Bone width={64} height={12} />
          </View>
        ))}
      </View>
    </>
  );
}
