import { View } from 'react-native';

import { eyebrowWidth } from '@/kit/Eyebrow';

import { Card } from './Card';
import type { CardFigure } from './chartModels';
import { FigureLines } from './FigureLines';

/** The figures of a `HeroCard` as a row of equal tiles, for tablets. */
export function KpiRow({ hero, minis }: { hero: CardFigure; minis: readonly CardFigure[] }) {
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 16 }}>
      {[hero, ...minis].map((figure) => (
        <View key={figure.label} accessible style={{ flex: 1, minWidth: eyebrowWidth(figure.label, true) + 30 }}>
          <Card fill gap={2}>
            <FigureLines figure={figure} size={20} />
          </Card>
        </View>
      ))}
    </View>
  );
}
