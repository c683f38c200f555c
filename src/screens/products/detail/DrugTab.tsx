import { View } from 'react-native';

import type { ProductModel } from '@/client/products/products';
import { DetailCard } from '@/kit/detail/DetailCard';
import { FieldGrid } from '@/kit/detail/FieldGrid';
import { Pill } from '@/kit/display/Pill';
import { Text } from '@/kit/Text';
import type { Tone } from '@/kit/theme/tones';

export function DrugTab({ product: { drug } }: { product: ProductModel }) {
  if (!drug) return null;
  const { fields, rx, controlled, controlledClass } = drug;
  return (
    <DetailCard title="Drug Detail" right={<Pill tone={rx ? 'warning' : 'muted'} label={rx ? 'Rx' : 'OTC'} />}>
      <View style={{ gap: 12, padding: 14 }}>
        {fields.length > 0 && <FieldGrid fields={fields} />}
        <Line label="Requires prescription" value={rx ? 'Yes' : 'No'} tone={rx ? 'warning' : 'muted'} />
        <Line
          label="Controlled"
          value={controlled ? ['Yes', controlledClass].filter(Boolean).join(' · ') : 'No'}
          tone={controlled ? 'danger' : 'muted'}
        />
      </View>
    </DetailCard>
  );
}

function Line({ label, value, tone }: { label: string; value: string; tone: Tone }) {
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' }}>
      <Text size={13}>{label}</Text>
      <Pill tone={tone} label={value} />
    </View>
  );
}
