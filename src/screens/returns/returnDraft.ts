import type { ReturnableLine, ReturnDraft, ReturnPick, ReturnSource } from '@/client/orders/returns';
import { peso } from '@/rules/fmt';
import { pesos } from '@/rules/money';
import { refundFor } from '@/rules/refundFor';

import { creditActionsFor, RETURN_REASONS } from './returnWords';

export function newReturn(source: ReturnSource): ReturnDraft {
  return {
    source,
    picks: {},
    reason: RETURN_REASONS[0].value,
    creditAction: creditActionsFor(source.invoiceStatus ?? null).initial,
    notes: '',
  };
}

export function pickOf({ picks }: ReturnDraft, { id, batchId }: ReturnableLine): ReturnPick {
  return picks[id] ?? { qty: 0, condition: 'good', batchId };
}

/** The expected refund or credit in pesos, calculated as in the backend. */
function refundTotal(draft: ReturnDraft, lines: readonly ReturnableLine[]): number {
  return pesos(lines.reduce((sum, line) => sum + refundOf(line, pickOf(draft, line).qty), 0));
}

function refundOf(line: ReturnableLine, qty: number): number {
  return qty > 0 ? refundFor(line, qty) : 0;
}

export function isPicked(draft: ReturnDraft): boolean {
  return Object.values(draft.picks).some(({ qty }) => qty > 0);
}

export function isBeyond(draft: ReturnDraft, line: ReturnableLine): boolean {
  return pickOf(draft, line).qty > line.returnable;
}

export function returnButton(draft: ReturnDraft, lines: readonly ReturnableLine[]): string {
  if (!isPicked(draft)) return 'Pick items to return';
  const refund = draft.source.kind === 'pos' || draft.creditAction === 'refund';
  return `${refund ? 'Refund' : 'Return'} ${peso(refundTotal(draft, lines))}`;
}
