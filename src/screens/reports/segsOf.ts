import type { ChartSegment } from '@/kit/charts/chartModels';
import { currencySymbol } from '@/rules/displayPrefs';
import { peso } from '@/rules/fmt';

const SERIES_PALETTE = ['#6366F1', '#22C55E', '#F59E0B', '#EF4444', '#3B82F6', '#A855F7', '#14B8A6', '#EC4899'];

/** From not yet late to longest overdue. */
const BUCKET_COLORS = ['#22C55E', '#F59E0B', '#EF4444', '#9F1239'];
export const BUCKET_LABELS = ['Current (0–30)', '31–60 days', '61–90 days', 'Over 90 days'];

interface Share {
  label: string;
  raw: number;
  color: string;
}

/** The parts of a total, with their shares in percent. */
export function segsOf(items: readonly Share[], total: number, format: (raw: number) => string = peso): ChartSegment[] {
  return items.map(({ label, raw, color }) => {
    const share = total > 0 ? raw / total : 0;
    return { label, color, value: format(raw), w: share * 100, pct: `${Math.round(share * 1000) / 10}%` };
  });
}

/** A split into any number of kinds, each in a colour of its own as long as there are some. */
export function kindsOf(kinds: readonly { name: string; total: number }[], total = sumOf(kinds)): ChartSegment[] {
  return segsOf(
    kinds.map(({ name, total: raw }, index) => ({
      label: name,
      raw,
      color: SERIES_PALETTE[index % SERIES_PALETTE.length] ?? '',
    })),
    total,
  );
}

export function sumOf(kinds: readonly { total: number }[]): number {
  return kinds.reduce((sum, { total }) => sum + total, 0);
}

/** What is owed by how late it is. */
export function agesOf(amounts: readonly number[], total: number): ChartSegment[] {
  return segsOf(
    amounts.map((raw, age) => ({ label: BUCKET_LABELS[age] ?? '', raw, color: BUCKET_COLORS[age] ?? '' })),
    total,
  );
}

/** ₱1.5k, for where a whole amount has no room. */
export function shortPeso(amount: number): string {
  return `${amount < 0 ? '−' : ''}${currencySymbol()}${short(Math.abs(amount))}`;
}

function short(amount: number): string {
  if (amount >= 1_000_000) return `${(amount / 1_000_000).toFixed(1)}M`;
  if (amount >= 1000) return `${(amount / 1000).toFixed(amount >= 10_000 ? 0 : 1)}k`;
  return amount.toFixed(0);
}
