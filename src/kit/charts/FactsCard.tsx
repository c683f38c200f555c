import { View } from 'react-native';

import { Text } from '@/kit/Text';

import { Card } from './Card';
import { Eyebrow } from '@/kit/Eyebrow';
import { Figure } from '@/kit/Figure';

export interface FactsModel {
  title: string;
  rows: readonly { k: string; v: string; bold?: boolean }[];
}

export function FactsCard({ facts }: { facts: FactsModel }) {
  return (
    <Card>
      <Eyebrow>{facts.title}</Eyebrow>
      {facts.rows.map(({ k, v, bold = false }) => (
        <View key={k} accessible style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
          <Text
            size={13}
            weight={bold ? 'bold' : 'regular'}
            color={bold ? 'color-text' : 'color-text-muted'}
            style={{ flex: 1 }}
          >
            {k}
          </Text>
          <Figure size={13} weight={bold ? 'bold' : 'regular'}>
            {v}
          </Figure>
        </View>
      ))}
    </Card>
  );
}
