import type { ChangeLine } from '@/kit/entry/useLineEntry';
import type { Refusable } from '@/kit/entry/useRefusedLine';

import type { OrderEntryLine, OrderLevels } from './orderLine';

/** Only the line itself changes while one types: the others need not be drawn again. */
export interface LineProps extends Refusable {
  line: OrderEntryLine;
  /** From 1. */
  no: number;
  levels: OrderLevels;
  today: string;
  /** Prices may be typed. */
  canPrice: boolean;
  /** Someone has tried to save. */
  tried: boolean;
  /** It has just been added to. */
  flashed: boolean;
  onChange: ChangeLine<OrderEntryLine>;
}
