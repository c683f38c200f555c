import { useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';

import type { MovingProps } from './Moving';

/** Animated by the browser itself, so that it also moves while the page is busy. */
export function Moving({ from, ms, leaving = false, endless = false, ...rest }: MovingProps) {
  const view = useRef<View>(null);
  const motion = useRef<Animation>(null);
  // A change of the window's size must not start it again.
  const [{ x = 0, y = 0, opacity = 1 }] = useState(from);

  useLayoutEffect(() => {
    if (!(view.current instanceof HTMLElement)) return undefined;
    const run = view.current.animate(
      [
        { opacity, transform: `translate(${x}px, ${y}px)` },
        { opacity: 1, transform: 'none' },
      ],
      {
        duration: ms,
        easing: endless ? 'ease-in-out' : 'ease-out',
        iterations: endless ? Infinity : 1,
        direction: 'alternate',
        fill: 'both',
      },
    );
    motion.current = run;
    return () => run.cancel();
  }, [x, y, opacity, ms, endless]);

  useLayoutEffect(() => {
    if (leaving) motion.current?.reverse();
  }, [leaving]);

  return <View {...rest} ref={view} />;
}
