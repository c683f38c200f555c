import { View } from 'react-native';

import { eyebrowWidth } from '@/kit/Eyebrow';
import { useThemeColor } from '@/kit/theme/tokens';

import { Card } from './Card';
import type { CardFigure } from './chartModels';
import { FigureLines } from './FigureLines';

/** One large figure over a grid of small ones, for phones. */
export function HeroCard({ hero, minis }: { hero: CardFigure; minis: readonly CardFigure[] }) {
  const raised = useThemeColor('color-surface-raised');
  return (
    <Card gap={12}>
      <View accessible>
        <FigureLines figure={hero} size={30} />
      </View>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
        {minis.map((mini) => (
          <View
            key={mini.label}
            accessible
            style={{
              flexGrow: 1,
              width: '45%',
              minWidth: eyebrowWidth(mini.label, true) + 16,
              padding: 10,
              borderRadius: 10,
              backgroundColor: raised,
            }}
          >
            <FigureLines figure={mini} size={15} />
          </View>
        ))}
      </View>
    </Card>
  );
}
