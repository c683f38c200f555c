import {
  toldCondition,
  type ReturnableLine,
  type ReturnDraft,
  type ReturnPick,
  type ReturnSource,
} from '@/client/orders/returns';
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

/** The usual way to give money back depends on what was paid, also by a colleague meanwhile. */
export function withStatus(draft: ReturnDraft, invoiceStatus: string | null): ReturnDraft {
  const usual = creditActionsFor(draft.source.invoiceStatus ?? null).initial;
  return draft.creditAction === usual ? { ...draft, creditAction: creditActionsFor(invoiceStatus).initial } : draft;
}

export function pickOf({ picks }: ReturnDraft, { id, batchId }: ReturnableLine): ReturnPick {
  return picks[id] ?? { qty: 0, batchId };
}

/** The lines stay in the order of the sale, in whatever order they are picked. */
export function withPick(draft: ReturnDraft, lines: readonly ReturnableLine[], id: string, pick: ReturnPick) {
  const all = Object.fromEntries(lines.map((line) => [line.id, pickOf(draft, line)]));
  return { picks: { ...all, ...draft.picks, [id]: pick } };
}

/** A reason that tells the condition of the goods sets it on every line. Each line can still be changed. */
export function withReason({ picks }: ReturnDraft, reason: string): Partial<ReturnDraft> {
  const told = toldCondition(reason);
  if (told === null) return { reason };
  const matching = Object.entries(picks).map(([id, pick]): [string, ReturnPick] => [
    id,
    pick.condition === told ? pick : { ...pick, condition: undefined },
  ]);
  return { reason, picks: Object.fromEntries(matching) };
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
