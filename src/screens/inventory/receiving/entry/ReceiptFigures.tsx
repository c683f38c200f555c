import { View } from 'react-native';

import { FittingFigure } from '@/kit/FittingFigure';
import { useWideForm } from '@/kit/form/useWideForm';
import { fmt, peso } from '@/rules/fmt';

import { Cap } from './LineFields';

/** What a delivery comes to. */
export function ReceiptFigures({ items, units, total }: { items: number; units: number; total: number }) {
  const wide = useWideForm();
  const figures = [
    ['ITEMS', fmt.count(items)],
    ['UNITS TO STOCK', `${fmt.qty(units)} ${units === 1 ? 'unit' : 'units'}`],
    ['TOTAL COST', peso(total)],
  ] as const;
  return (
    <View style={{ flexDirection: 'row', gap: wide ? 28 : 12 }}>
      {figures.map(([label, value], index) => (
        <View key={label} accessible style={!wide && { flex: index === 0 ? 0.5 : 1, minWidth: 0 }}>
          <Cap>{label}</Cap>
          <FittingFigure size={14} weight="bold">
            {value}
          </FittingFigure>
        </View>
      ))}
    </View>
  );
}
