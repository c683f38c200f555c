import { useThemeColors } from '@/kit/theme/palette';

import { SheetFrame, type SheetFrameProps } from './SheetFrame';

/** The frame of nearly all forms and pickers. */
export function FormSheet(props: SheetFrameProps) {
  const { borderStrong } = useThemeColors();
  return <SheetFrame {...props} grabber={borderStrong} />;
}
