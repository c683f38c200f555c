import type { ReceiptSale } from '@/printing/readReceipt';

import type { SaleMoney } from './payment';

/** What a checkout shows and prints of its sale, recorded or queued. */
export type SoldSale = ReceiptSale & SaleMoney & { id: string; transaction_no: string; transacted_at: string };
