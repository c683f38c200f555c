import type { ReceiptDetail } from '@/client/inventory/goodsReceipts';
import { baseQty, isPackLine, type NewPrices, type ReceiptLine } from '@/client/inventory/ReceiptLine';
import { BASE_PRICE_KEY } from '@/client/inventory/receiptPrices';
import type { PriceLevel } from '@/client/products/priceLevels';
import type { Tone } from '@/kit/theme/tones';
import { counted, fmt, peso } from '@/rules/fmt';
import { inUnits } from '@/rules/inUnits';

import { daysText, expiryDays, isSoon } from './receiptRules';

/** How a receipt's status reads. A deleted draft stays as a cancelled one. */
export function statusPill(status: string): { label: string; tone: Tone } {
  if (status === 'draft') return { label: 'Draft', tone: 'muted' };
  if (status === 'cancelled') return { label: 'Cancelled', tone: 'muted' };
  return { label: 'Received', tone: 'success' };
}

/** How much came, what that is in stock where it came in packs, and what one cost. */
export function qtyParts(line: ReceiptLine): { qty: string; base: string; cost: string } {
  const { baseUnit, packUnit, qty, unitCost } = line;
  const cost = peso(unitCost);
  if (!isPackLine(line)) return { qty: inUnits(qty, baseUnit), base: '', cost };
  return {
    qty: inUnits(qty, packUnit),
    base: `= ${inUnits(baseQty(line), baseUnit)}`,
    cost: packUnit === null ? cost : `${cost}/${packUnit}`,
  };
}

export function expiryFlag(expiry: string, receivedDate: string): { label: string; tone: Tone } | null {
  const days = expiryDays(expiry, receivedDate);
  if (days === null) return null;
  if (days < 0) return { label: 'Expired', tone: 'danger' };
  return isSoon(days) ? { label: `In ${daysText(days)}`, tone: 'warning' } : null;
}

/** Tells the selling price, or else the first new price of another level. */
export function priceNote(prices: NewPrices, draft: boolean, levels: readonly PriceLevel[]): string {
  const { [BASE_PRICE_KEY]: retail, ...tiers } = prices;
  const ids = Object.keys(tiers);
  // Not everybody who receives goods may see the levels.
  const name = retail === undefined ? (levels.find(({ id }) => id === ids[0])?.name ?? 'Price') : 'Retail';
  const change = `${draft ? name : `${name} updated`} → ${peso(retail ?? Object.values(tiers)[0])}`;
  return ids.length === 0 ? change : `${change} · ${counted(ids.length, 'tier')}`;
}

/** "by Maria Santos · 03/01/2026 9:00 AM" */
export function byWhom(name: string | null, at: string | null): string {
  const time = fmt.dateTime(at) || '—';
  return name === null ? time : `by ${name} · ${time}`;
}

export function receiptTotal({ lines }: Pick<ReceiptDetail, 'lines'>): number {
  return lines.reduce((sum, { lineTotal = 0 }) => sum + lineTotal, 0);
}
