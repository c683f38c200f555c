import Receipt from 'lucide-react-native/icons/receipt';

import { capitalize } from '@/kit/detail/wording';
import type { ListingRowProps } from '@/kit/listing/ListingRow';
import { fmt, peso } from '@/rules/fmt';
import type { PosTransaction, SalesFeedRow } from '@/rules/records/PosTransaction';

import { channelLabel } from './historyFilters';

export interface HistoryRow extends Pick<
  ListingRowProps,
  'id' | 'icon' | 'tone' | 'title' | 'meta' | 'value' | 'pill'
> {
  /** Says what pressing it opens. */
  source: string;
  /** Of the sale or order: one of each may have the same. */
  of: string;
}

export function feedRow(sale: SalesFeedRow): HistoryRow {
  const { id, reference_no: number, source, customer_name: customer, total_amount: total } = sale;
  const channel = channelLabel(source) || capitalize(source) || '—';
  return {
    id: `${source} ${id}`,
    of: id,
    source,
    ...voidLook(sale),
    title: number || 'Transaction',
    meta: [channel, customer || 'Walk-in', fmt.dateTime(sale.transacted_at)].join(' · '),
    value: peso(total),
  };
}

export function saleRow(sale: PosTransaction): HistoryRow {
  return {
    id: `pos ${sale.id}`,
    of: sale.id,
    source: 'pos',
    ...voidLook(sale),
    title: sale.transaction_no || 'Transaction',
    meta: fmt.dateTime(sale.transacted_at),
    value: peso(sale.total_amount),
  };
}

function voidLook(sale: Pick<PosTransaction, 'status' | 'void_status'>): Pick<HistoryRow, 'icon' | 'tone' | 'pill'> {
  if (isVoided(sale)) return { icon: Receipt, tone: 'danger', pill: 'Voided' };
  if (sale.void_status === 'pending') return { icon: Receipt, tone: 'warning', pill: 'Void pending' };
  return { icon: Receipt, tone: 'info', pill: '' };
}

/** A server also calls a voided sale cancelled. */
export function isVoided({ status }: { status: string }): boolean {
  return ['voided', 'cancelled'].includes(status.toLowerCase());
}
