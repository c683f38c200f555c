import { useContext, useLayoutEffect, type PropsWithChildren } from 'react';
import { PixelRatio, View } from 'react-native';

import { Text } from '@/kit/Text';

import { IntroHostContext } from './IntroHostContext';

/** What a list page is for. The children are its actions. */
export function ListingIntro({ desc, children }: PropsWithChildren<{ desc: string }>) {
  const host = useContext(IntroHostContext);
  useLayoutEffect(() => host?.({ desc, actions: children }));
  if (host) return null;
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 8,
        paddingHorizontal: 14,
        paddingTop: 6,
      }}
    >
      <Text size={12.5} color="color-text-muted" style={{ flex: 1, minWidth: 96 * PixelRatio.getFontScale() }}>
        {desc}
      </Text>
      {children}
    </View>
  );
}
