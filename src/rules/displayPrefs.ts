import {
  businessClock,
  clockTime,
  phDayKey,
  setBusinessOffsetHours,
  timeOf,
  UNREADABLE,
  type Instant,
} from './businessTime';

/** The workspace's preferences, which the settings pages write one by one. Whoever reads one converts it. */
export interface TenantPreferences {
  timezone?: unknown;
  currency?: unknown;
  date_format?: unknown;
  low_stock_alert_days?: unknown;
  expiry_alert_days?: unknown;
  allow_low_stock_ordering?: unknown;
  pos_default_price_level_id?: unknown;
  order_default_price_level_id?: unknown;
  document_show_header?: unknown;
  print_header_source?: unknown;
  print_show_branch_contact?: unknown;
  document_show_bir_notice?: unknown;
  document_footer?: unknown;
  receipt_show_header?: unknown;
  receipt_footer?: unknown;
  invoice_preprint_enabled?: unknown;
  invoice_preprint_vat_inclusive?: unknown;
  invoice_preprint_offset_x?: unknown;
  invoice_preprint_offset_y?: unknown;
}

const CURRENCIES = new Map([
  ['PHP', { symbol: '₱', word: 'peso' }],
  ['USD', { symbol: '$', word: 'dollar' }],
  ['SGD', { symbol: 'S$', word: 'dollar' }],
]);
export const DATE_FORMATS = ['MM/DD/YYYY', 'DD/MM/YYYY', 'YYYY-MM-DD'] as const;
const ZONE_OFFSETS = new Map<unknown, number>([
  ['Asia/Manila', 8],
  ['Asia/Singapore', 8],
  ['UTC', 0],
]);

let currencyCode = 'PHP';
let dateFormat: (typeof DATE_FORMATS)[number] = 'MM/DD/YYYY';

/**
 * Applies the workspace's currency, date format and time zone to the whole app, or the defaults without preferences.
 */
export function applyDisplayPrefs(preferences?: TenantPreferences | null): void {
  const { currency, date_format, timezone } = preferences ?? {};
  currencyCode = typeof currency === 'string' && currency !== '' ? currency : 'PHP';
  dateFormat = DATE_FORMATS.find((format) => format === date_format) ?? 'MM/DD/YYYY';
  setBusinessOffsetHours(ZONE_OFFSETS.get(timezone) ?? 8);
}

export function currencySymbol(): string {
  return CURRENCIES.get(currencyCode)?.symbol ?? `${currencyCode} `;
}

/** For an amount that is read out or written in words: "peso", "pesos", "EUR". */
export function currencyWord(amount: number): string {
  const word = CURRENCIES.get(currencyCode)?.word;
  return word ? `${word}${amount === 1 ? '' : 's'}` : currencyCode;
}

/** How this shop writes and types a date. */
export function shopDateFormat(): (typeof DATE_FORMATS)[number] {
  return dateFormat;
}

export function formatDayKey(dayKey: string): string {
  const [year, month, day] = dayKey.split('-');
  if (dateFormat === 'YYYY-MM-DD') return dayKey;
  return dateFormat === 'DD/MM/YYYY' ? `${day}/${month}/${year}` : `${month}/${day}/${year}`;
}

/** The business date of a timestamp, or an empty text for none. A date without a time is never shifted. */
export function formatDate(value: Instant | null | undefined): string {
  if (isMissing(value)) return '';
  if (!isReadable(value)) return UNREADABLE;
  const isDay = typeof value === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(value);
  return formatDayKey(isDay ? value : phDayKey(value));
}

export function formatDateTime(value: Instant | null | undefined): string {
  if (isMissing(value)) return '';
  if (!isReadable(value)) return UNREADABLE;
  const clock = businessClock(value);
  return `${formatDayKey(phDayKey(value))} ${clockTime(clock.getUTCHours(), clock.getUTCMinutes())}`;
}

function isMissing(value: Instant | null | undefined): value is '' | null | undefined {
  return value === null || value === undefined || value === '';
}

function isReadable(value: Instant): boolean {
  return !Number.isNaN(timeOf(value));
}
