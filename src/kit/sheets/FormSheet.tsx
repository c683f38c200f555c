import { useThemeColors } from '@/kit/theme/palette';

import { SheetFrame, type SheetFrameProps } from './SheetFrame';

/** The frame of nearly every form and picker. */
export function FormSheet(props: SheetFrameProps) {
  const { borderStrong } = useThemeColors();
  return <SheetFrame {...props} grabber={borderStrong} />;
}
