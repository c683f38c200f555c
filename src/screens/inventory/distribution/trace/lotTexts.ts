import type { BatchSummary } from '@/client/inventory/distributionSummary';
import { qtyIn } from '@/client/inventory/distributionSummary';
import type { BatchTraceModel } from '@/client/inventory/distributionTrace';
import { distributionChannel, type DistRecord } from '@/client/inventory/distribution';
import { daysToExpiry } from '@/client/products/lots';
import type { Tone } from '@/kit/theme/tones';
import type { Instant } from '@/rules/businessTime';
import { fmt } from '@/rules/fmt';

const CHANNEL_CHIP = new Map<string | null, { label: string; tone: Tone }>([
  ['order', { label: 'Order', tone: 'info' }],
  ['invoice', { label: 'Invoice', tone: 'info' }],
  ['dispensing', { label: 'Dispensing', tone: 'brand' }],
  ['pos', { label: 'POS', tone: 'success' }],
  ['transfer', { label: 'Transfer', tone: 'muted' }],
  ['return', { label: 'Return', tone: 'warning' }],
  ['abc_session', { label: 'ABC Vaccine', tone: 'danger' }],
]);

export function channelPill(channel: string | null): { label: string; tone: Tone } {
  return CHANNEL_CHIP.get(channel) ?? { label: distributionChannel(channel), tone: 'muted' };
}

export function lotTitle({ product, variant }: Pick<BatchTraceModel, 'product' | 'variant'>): string {
  return [product, variant].filter(Boolean).join(' · ');
}

/** Anything without a date reads "—". */
export function dateOrDash(value: string | null): string {
  return fmt.dateShort(value) || '—';
}

/** The file name for a lot's records, safe on every device whatever the lot's number contains. */
export function csvName(lot: string, dayKey: string): string {
  return `distribution-${lot.replace(/[^\p{L}\p{N}._-]/gu, '_')}-${dayKey}.csv`;
}

export function expiryTone(expiry: string | null, now?: Instant): 'color-danger' | 'color-warning' | 'color-text' {
  const days = daysToExpiry(expiry, now);
  if (days === null || days > 90) return 'color-text';
  return days < 0 ? 'color-danger' : 'color-warning';
}

interface LotEvent {
  title: string;
  text: string;
  /** Without a date, it is still to come. */
  dot?: 'color-brand' | 'color-success' | 'color-danger';
  ink?: 'color-text' | 'color-danger';
}

/** The history of a lot, oldest first. */
export function lotEvents(trace: BatchTraceModel, summary: BatchSummary, unit: string, now?: Instant): LotEvent[] {
  const { receivedDate, received, supplier, recalled, recalledAt, expiry } = trace;
  const { first, last } = summary;
  const events: LotEvent[] = [];
  if (receivedDate !== null) {
    const text = [fmt.dateShort(receivedDate), supplier].filter(Boolean).join(' · ');
    events.push({ title: `Received ${qtyIn(received, unit)}`, text, dot: 'color-brand' });
  }
  if (first) events.push({ title: 'First distributed', text: whenAndWho(first), dot: 'color-success' });
  if (last) events.push({ title: 'Last distributed', text: whenAndWho(last), dot: 'color-success' });
  if (recalled) {
    events.push({ title: 'Recalled', text: fmt.dateTime(recalledAt), dot: 'color-danger', ink: 'color-danger' });
  }
  const days = daysToExpiry(expiry, now);
  if (days !== null) {
    const text = `${dateOrDash(expiry)} · ${daysText(days)}`;
    events.push(days < 0 ? { title: 'Expired', text, ink: 'color-text' } : { title: 'Expires', text });
  }
  return events;
}

function whenAndWho({ at, recipient }: DistRecord): string {
  return `${dateOrDash(at)} · ${recipient ?? '—'}`;
}

function daysText(days: number): string {
  const count = `${fmt.count(Math.abs(days))} ${Math.abs(days) === 1 ? 'day' : 'days'}`;
  if (days === 0) return 'today';
  return days < 0 ? `${count} ago` : `in ${count}`;
}
