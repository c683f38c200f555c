import { BarFigures } from '@/kit/entry/BarFigures';
import { fmt, peso } from '@/rules/fmt';

/** What a delivery comes to. */
export function ReceiptFigures({ items, units, total }: { items: number; units: number; total: number }) {
  return (
    <BarFigures
      figures={[
        { label: 'ITEMS', value: fmt.count(items), short: true },
        { label: 'UNITS TO STOCK', value: `${fmt.qty(units)} ${units === 1 ? 'unit' : 'units'}` },
        { label: 'TOTAL COST', value: peso(total) },
      ]}
    />
  );
}
