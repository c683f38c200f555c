import { useLayoutEffect, useRef, useState, type PropsWithChildren } from 'react';
import { View } from 'react-native';

/**
 * Keeps the browser from laying out and painting all of a long form with each key: it is told that nothing reaches out
 * of this part, and that it needs no painting while it is out of sight.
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
