import { memo } from 'react';
import Svg, { Line, Path } from 'react-native-svg';

import { inkOf, SIG_H, SIG_W } from '@/rules/signaturePath';

/** Paper is white even in the dark scheme. */
export const PAPER = '#ffffff';

/** Draws the strokes over their guide line, as large as the container. */
export function SignatureInk({ paths }: { paths: readonly string[] }) {
  return (
    <Svg width="100%" height="100%" viewBox={`0 0 ${SIG_W} ${SIG_H}`} pointerEvents="none">
      <Line x1={30} x2={SIG_W - 30} y1={SIG_H - 40} y2={SIG_H - 40} stroke="#d4d4d8" strokeWidth={2} />
      {paths.map((path, index) => path !== '' && <Stroke key={index} path={path} />)}
    </Svg>
  );
}

/** Finished strokes aren't redrawn with each move of the finger. */
const Stroke = memo(function Stroke({ path }: { path: string }) {
  return (
    <Path d={inkOf(path)} fill="none" stroke="#18181b" strokeWidth={4} strokeLinecap="round" strokeLinejoin="round" />
  );
});
