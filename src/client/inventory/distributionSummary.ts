import { daysToExpiry } from '@/client/products/lots';
import type { Instant } from '@/rules/businessTime';
import { grouped } from '@/rules/money';
import { roundQty } from '@/rules/roundQty';

import type { DistRecord } from './distribution';
import type { BatchTraceModel } from './distributionTrace';

/** Where a part of a lot went, or that it is still there. */
export interface FlowSegment {
  key: string;
  label: string;
  color: FlowColor;
  qty: number;
  /** Of what was received. */
  pct: number;
}

export interface RecipientTally {
  key: string;
  name: string;
  license: string | null;
  contact: string | null;
  /** A branch of the same business. */
  internal: boolean;
  /** Less what came back. */
  qty: number;
  deliveries: number;
  last: string | null;
  /** Of the largest quantity, from 0 to 100. */
  share: number;
}

export interface BalancedRecord extends DistRecord {
  /** What the lot held after it, as far as records tell. */
  balance: number;
}

export interface BatchSummary {
  received: number;
  remaining: number;
  /** What went out, less what came back. */
  net: number;
  returned: number;
  distributedPct: number;
  segments: FlowSegment[];
  /** Newest first. */
  records: BalancedRecord[];
  finalBalance: number;
  /** The largest quantity first. */
  recipients: RecipientTally[];
  internalCount: number;
  first: DistRecord | null;
  /** Null where the first is the only one. */
  last: DistRecord | null;
}

type FlowColor =
  | 'color-info'
  | 'color-text-subtle'
  | 'color-brand'
  | 'color-success'
  | 'color-danger'
  | 'color-warning'
  | 'color-surface-muted';

const FLOW_SEGMENTS: readonly { key: string; label: string; color: FlowColor; channels: readonly string[] }[] = [
  { key: 'orders', label: 'Orders (net)', color: 'color-info', channels: ['order', 'invoice', 'return'] },
  { key: 'transfer', label: 'Transfers', color: 'color-text-subtle', channels: ['transfer'] },
  { key: 'dispensing', label: 'Dispensing', color: 'color-brand', channels: ['dispensing'] },
  { key: 'pos', label: 'POS', color: 'color-success', channels: ['pos'] },
  { key: 'abc', label: 'ABC Vaccine', color: 'color-danger', channels: ['abc_session'] },
];

type SummedLot = Pick<BatchTraceModel, 'records' | 'received' | 'remaining'>;

export function summarizeBatch({ records, received, remaining }: SummedLot): BatchSummary {
  const net = netOf(records);
  const recipients = tallyRecipients(records);
  const balanced = withBalances(records, received);
  return {
    received,
    remaining,
    net,
    returned: roundQty(-netOf(records.filter(({ qty }) => qty < 0))),
    distributedPct: shareOf(net, received),
    segments: flowOf({ records, received, remaining }, net),
    records: balanced,
    finalBalance: balanced[0]?.balance ?? received,
    recipients,
    internalCount: recipients.filter(({ internal }) => internal).length,
    first: records[0] ?? null,
    last: (records.length > 1 && records.at(-1)) || null,
  };
}

/** The unit that a lot is counted in, or an empty text. */
export function unitOf(records: readonly DistRecord[]): string {
  return records.find(({ unit }) => unit !== null)?.unit?.trim() ?? '';
}

/** What went out in all, less what came back. */
export function netOf(records: readonly DistRecord[]): number {
  return roundQty(records.reduce((sum, { qty }) => sum + qty, 0));
}

function flowOf({ records, received, remaining }: SummedLot, net: number): FlowSegment[] {
  const segments: FlowSegment[] = [];
  const add = (key: string, label: string, color: FlowColor, qty: number) => {
    if (qty > 0) segments.push({ key, label, color, qty, pct: shareOf(qty, received) });
  };
  // Returns don't say what they reverse. What the orders can't carry was sold at the register.
  let beyondOrders = 0;
  for (const { key, label, color, channels } of FLOW_SEGMENTS) {
    const qty = netOf(records.filter(({ channel }) => channel !== null && channels.includes(channel)));
    if (key === 'orders') beyondOrders = Math.min(0, qty);
    add(key, label, color, key === 'pos' ? roundQty(qty + beyondOrders) : qty);
  }
  add('other', 'Disposed / adjusted', 'color-warning', roundQty(received - net - remaining));
  add('remaining', 'Remaining', 'color-surface-muted', remaining);
  return segments;
}

function withBalances(records: readonly DistRecord[], received: number): BalancedRecord[] {
  let balance = received;
  return records
    .map((record) => {
      balance = roundQty(balance - record.qty);
      return { ...record, balance };
    })
    .reverse();
}

function tallyRecipients(records: readonly DistRecord[]): RecipientTally[] {
  const tallies = new Map<string, RecipientTally>();
  for (const { customerId, recipient, license, contact, channel, qty, at } of records) {
    const name = recipient ?? '—';
    // Two patients may have one name: a recall has to reach both.
    const key = customerId ?? [name, contact].join(' · ');
    const tally = tallies.get(key) ?? {
      key,
      name,
      license,
      contact,
      internal: channel === 'transfer',
      qty: 0,
      deliveries: 0,
      last: null,
      share: 0,
    };
    tally.qty = roundQty(tally.qty + qty);
    if (qty > 0) tally.deliveries += 1;
    tally.license ??= license;
    tally.contact ??= contact;
    if (at !== null && (tally.last === null || Date.parse(at) > Date.parse(tally.last))) tally.last = at;
    tallies.set(key, tally);
  }
  const sorted = [...tallies.values()].sort((one, other) => other.qty - one.qty);
  const top = sorted[0]?.qty ?? 0;
  for (const tally of sorted) tally.share = Math.max(0, shareOf(tally.qty, top));
  return sorted;
}

function shareOf(qty: number, whole: number): number {
  return whole > 0 ? (qty / whole) * 100 : 0;
}

type LotState = Pick<BatchTraceModel, 'recalled' | 'expiry' | 'remaining' | 'isActive'>;

/** Where a lot stands. On its last day it is still sold. */
export function traceStatus(
  { recalled, expiry, remaining, isActive }: LotState,
  unit: string,
  now?: Instant,
): { label: string; tone: 'success' | 'danger' | 'muted' } {
  if (recalled) return { label: 'Recalled', tone: 'danger' };
  if ((daysToExpiry(expiry, now) ?? 0) < 0) return { label: 'Expired', tone: 'danger' };
  if (remaining <= 0) return { label: 'Fully distributed', tone: 'muted' };
  if (!isActive) return { label: 'Inactive', tone: 'muted' };
  return { label: `Active · ${qtyIn(remaining, unit)} on hand`, tone: 'success' };
}

/** 1,234.5 with a true minus, and at most four decimals. */
export function formatQty(qty: number): string {
  const [whole = '0', decimals] = String(Number(Math.abs(qty).toFixed(4))).split('.');
  const digits = grouped(whole) + (decimals ? `.${decimals}` : '');
  return qty < 0 && digits !== '0' ? `−${digits}` : digits;
}

/** "1,250 box". */
export function qtyIn(qty: number, unit: string): string {
  return [formatQty(qty), unit].filter(Boolean).join(' ');
}

/** At most one decimal: 12.3%. */
export function formatPct(share: number): string {
  return `${Number(share.toFixed(1))}%`;
}
