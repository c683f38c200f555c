import { PixelRatio, View } from 'react-native';

import type { CardFigure } from '@/kit/charts/chartModels';
import { FigureLines } from '@/kit/charts/FigureLines';
import { eyebrowWidth } from '@/kit/Eyebrow';
import { useShellLayout } from '@/kit/shellLayout';

/** Figures side by side; on phones two to a row. */
export function FigureRow({ figures }: { figures: readonly CardFigure[] }) {
  const { tablet } = useShellLayout();
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', flexShrink: 1, columnGap: 16, rowGap: 12 }}>
      {figures.map((figure) => (
        <View
          key={figure.label}
          accessible
          style={
            tablet
              ? { width: 124 * PixelRatio.getFontScale() }
              : { width: '44%', flexGrow: 1, minWidth: eyebrowWidth(figure.label) }
          }
        >
          <FigureLines figure={{ ...figure, label: figure.label.toUpperCase() }} size={figure.large ? 24 : 15} />
        </View>
      ))}
    </View>
  );
}
