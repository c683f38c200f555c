import { linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useInk } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/tokens';

import { fgColor, type CardFigure } from './chartModels';
import { Eyebrow } from '@/kit/Eyebrow';
import { FittingFigure } from '@/kit/FittingFigure';

/** A figure between its label and its remark. */
export function FigureLines({ figure, size }: { figure: CardFigure; size: number }) {
  const { label, value, sub = '', fg } = figure;
  const ink = useInk(fgColor(useThemeColors(), fg));
  return (
    <>
      <Eyebrow>{label}</Eyebrow>
      <FittingFigure size={size} weight="bold" style={{ color: ink }}>
        {value}
      </FittingFigure>
      {sub !== '' && (
        <Text size={11} color="color-text-muted" numberOfLines={linesOf(3)}>
          {sub}
        </Text>
      )}
    </>
  );
}
