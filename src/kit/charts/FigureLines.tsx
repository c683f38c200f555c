import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { fgColor, type CardFigure } from './chartModels';
import { Eyebrow } from './Eyebrow';
import { FittingFigure } from './FittingFigure';

/** A figure between its label and its remark, a line each. */
export function FigureLines({ figure, size }: { figure: CardFigure; size: number }) {
  const colors = useThemeColors();
  return (
    <>
      <Eyebrow>{figure.label}</Eyebrow>
      <FittingFigure size={size} weight="bold" style={{ color: fgColor(colors, figure.fg) }}>
        {figure.value}
      </FittingFigure>
      {figure.sub !== undefined && figure.sub !== '' && (
        <Text size={11} color="color-text-muted" numberOfLines={1}>
          {figure.sub}
        </Text>
      )}
    </>
  );
}
