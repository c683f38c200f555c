import { View } from 'react-native';

import { Pill } from '@/kit/display/Pill';

/** Marks a module whose screen doesn't exist yet. */
export function SoonPill() {
  return (
    <View>
      <Pill label="Soon" tone="muted" />
    </View>
  );
}
