import type { Tone } from '@/kit/theme/tones';

/** The tone of each status. For a status that isn't listed, callers choose one. */
type ToneTable = Readonly<Record<string, Tone | undefined>>;

export const INVOICE_TONE: ToneTable = {
  paid: 'success',
  partial: 'warning',
  sent: 'info',
  overdue: 'danger',
  void: 'danger',
  cancelled: 'muted',
  draft: 'muted',
};

export const STOCK_TONE: ToneTable = { ok: 'success', low: 'warning', out: 'danger', none: 'muted' };

export type BadgeTone = 'green' | 'amber' | 'red' | 'blue' | 'neutral';

export const REPORT_TONE: Readonly<Record<BadgeTone, Tone>> = {
  green: 'success',
  amber: 'warning',
  red: 'danger',
  blue: 'info',
  neutral: 'muted',
};

export function badgeTone(tone: Tone | 'neutral'): Tone {
  return tone === 'neutral' ? 'muted' : tone;
}
