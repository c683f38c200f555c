import { useEffect, useState } from 'react';
import { Animated, Easing, type ViewProps } from 'react-native';

export interface MovingProps extends ViewProps {
  /** Where it starts, relative to its own place, and how visible it is there. */
  from: { x?: number; y?: number; opacity?: number };
  ms: number;
  /** Moves back to where it came from. */
  leaving?: boolean;
  /** Moves back and forth for as long as it is drawn. */
  endless?: boolean;
}

/** A view that moves into its place when it appears. */
export function Moving({ from, ms, leaving = false, endless = false, style, ...rest }: MovingProps) {
  const [way] = useState(() => new Animated.Value(0));

  useEffect(() => {
    const go = (toValue: number, easing: (share: number) => number) =>
      Animated.timing(way, { toValue, duration: ms, easing, useNativeDriver: true });
    const swing = Easing.inOut(Easing.quad);
    const once = leaving ? go(0, Easing.in(Easing.quad)) : go(1, Easing.out(Easing.quad));
    const motion = endless ? Animated.loop(Animated.sequence([go(1, swing), go(0, swing)])) : once;
    motion.start();
    return () => motion.stop();
  }, [way, ms, leaving, endless]);

  const between = (start: number, end: number) => way.interpolate({ inputRange: [0, 1], outputRange: [start, end] });
  const { x = 0, y = 0, opacity = 1 } = from;
  return (
    <Animated.View
      {...rest}
      style={[
        style,
        { opacity: between(opacity, 1), transform: [{ translateX: between(x, 0) }, { translateY: between(y, 0) }] },
      ]}
    />
  );
}
