import { View } from 'react-native';

import { FittingFigure } from '@/kit/FittingFigure';
import { useWideForm } from '@/kit/form/useWideForm';
import { areLettersHuge } from '@/kit/letters';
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
  // The lines say the rest.
  const shown = areLettersHuge() && !wide ? figures.slice(-1) : figures;
  return (
    <View style={{ flexDirection: 'row', gap: wide ? 28 : 12 }}>
      {shown.map(([label, value]) => (
        <View key={label} accessible style={!wide && { flex: label === 'ITEMS' ? 0.5 : 1, minWidth: 0 }}>
          <Cap>{label}</Cap>
          <FittingFigure size={14} weight="bold">
            {value}
          </FittingFigure>
        </View>
      ))}
    </View>
  );
}
