import { useLayoutEffect, useRef, useState, type PropsWithChildren } from 'react';
import { View } from 'react-native';

/**
 * Tells the browser that this part of a long form doesn't affect anything outside of it, and needn't be painted while
 * it is out of sight. Otherwise the whole form would be laid out and painted with each key.
 */
export function KeptApart({ children }: PropsWithChildren) {
  const box = useRef<View>(null);
  const [height, setHeight] = useState<number>();

  useLayoutEffect(() => {
    if (height === undefined || !(box.current instanceof HTMLElement)) return;
    box.current.style.contain = 'strict';
    box.current.style.contentVisibility = 'auto';
  }, [height]);

  return (
    <View ref={box} style={{ height }}>
      <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>{children}</View>
    </View>
  );
}
