import { fmt } from '@/rules/fmt';

import type { ProductModel } from './products';

export type StockTone = 'ok' | 'low' | 'out' | 'none';

const LOW_STOCK = 10;

export function stockTone({ isTrackable, totalStock }: Pick<ProductModel, 'isTrackable' | 'totalStock'>): {
  tone: StockTone;
  label: string;
} {
  if (!isTrackable) return { tone: 'none', label: 'Not tracked' };
  if (totalStock <= 0) return { tone: 'out', label: 'Out of stock' };
  if (totalStock < LOW_STOCK) return { tone: 'low', label: `${fmt.qty(totalStock)} low` };
  return { tone: 'ok', label: `${fmt.qty(totalStock)} in stock` };
}
