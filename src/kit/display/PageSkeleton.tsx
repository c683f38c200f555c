import { View } from 'react-native';

import { SPACE } from '@/kit/theme/spacing';

import { Bone } from './Bone';
import { FieldGridSkeleton } from './FieldGrid';

/** Stands in for a page that loads. */
export function PageSkeleton() {
  return (
    <View accessibilityLabel="Loading" aria-busy style={{ gap: SPACE.lg, padding: SPACE.lg }}>
      <Bone width="55%" height={20} />
      <FieldGridSkeleton />
      <Bone height={56} radius={12} />
      <Bone height={56} radius={12} />
      <Bone height={56} radius={12} />
    </View>
  );
}
