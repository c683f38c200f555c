import type { PriceLevel } from '@/client/products/priceLevels';
import type { ChangeLine } from '@/kit/entry/useLineEntry';
import type { Refusable } from '@/kit/entry/useRefusedLine';

import type { EntryLine } from './EntryLine';

/** Only the line itself changes while one types: the others need not be drawn again. */
export interface LineProps extends Refusable {
  line: EntryLine;
  /** From 1. */
  no: number;
  /** When the goods came: their expiry is judged from there. */
  date: string;
  /** Someone has tried to save. */
  tried: boolean;
  canPrice: boolean;
  levels: readonly PriceLevel[];
  onChange: ChangeLine<EntryLine>;
  /** Opens the selling prices of the line. */
  onPrice: (line: EntryLine) => void;
}
