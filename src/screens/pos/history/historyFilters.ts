import { fmt } from '@/rules/fmt';

export interface HistoryFilters {
  /** An empty text stands for "all". */
  status: string;
  source: string;
  /** Business days; the range is open where one is empty. */
  from: string;
  to: string;
}

/** With the value that each sends to the list that also contains orders. */
export const HISTORY_STATUSES = [
  { id: 'completed', label: 'Completed', voided: 'exclude' },
  { id: 'void_pending', label: 'Void pending', voided: 'pending' },
  { id: 'voided', label: 'Voided', voided: 'only' },
] as const;

export const HISTORY_CHANNELS = [
  { id: 'pos', label: 'POS' },
  { id: 'order', label: 'Order' },
] as const;

const PER_PAGE = 25;

export function statusLabel(status: string): string {
  return HISTORY_STATUSES.find(({ id }) => id === status)?.label ?? '';
}

export function channelLabel(source: string): string {
  return HISTORY_CHANNELS.find(({ id }) => id === source)?.label ?? '';
}

/** For register sales and orders together. */
export function feedQuery({ status, source, from, to }: HistoryFilters, search: string, page: number) {
  const voided = HISTORY_STATUSES.find(({ id }) => id === status)?.voided ?? 'include';
  return { page, per_page: PER_PAGE, voided, ...given({ search, source, from, to }) };
}

/** For register sales only. */
export function salesQuery({ status, from, to }: HistoryFilters, search: string, page: number) {
  return { page, per_page: PER_PAGE, ...given({ search, status, from, to }) };
}

function given(texts: Record<string, string>): Record<string, string> {
  return Object.fromEntries(Object.entries(texts).filter(([, text]) => text !== ''));
}

/** The chosen days, or an empty text for today alone. */
export function rangeLabel({ from, to }: HistoryFilters, today: string): string {
  if (from === today && to === today) return '';
  if (from === to) return from === '' ? 'Any date' : fmt.dateShort(from);
  return [from, to].map((day) => (day === '' ? '…' : fmt.dateShort(day))).join(' – ');
}
