import type { ReactNode } from 'react';
import { View } from 'react-native';

import { Eyebrow } from '@/kit/Eyebrow';

/** The caption of a part of the checkout, with something at the end of its line. */
export function SectionLabel({ text, right }: { text: string; right?: ReactNode }) {
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'baseline',
        justifyContent: 'space-between',
        flexWrap: 'wrap',
        columnGap: 12,
      }}
    >
      <Eyebrow color="color-text-muted">{text}</Eyebrow>
      {right}
    </View>
  );
}
