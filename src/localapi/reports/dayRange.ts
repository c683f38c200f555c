import { dayWindow, firstParam } from '@/localapi/core/params';
import type { Query } from '@/localapi/core/Router';

/** From the first instant up to, and without, the second. */
export interface ReportWindow {
  from: string;
  to: string;
}

/** What a report covers: the business days from `fromDay` to `toDay`, both whole. A day that is none leaves its side open. */
export function dayRange({ from, to }: Query): ReportWindow & { fromDay: string; toDay: string } {
  return {
    fromDay: firstParam(from)?.slice(0, 10) ?? '',
    toDay: firstParam(to)?.slice(0, 10) ?? '',
    ...openWindow(dayWindow(from, to)),
  };
}

/** A side that is left open lies before or after every instant that is stored. */
export function openWindow({ from = '', to = '9' }: Partial<ReportWindow> = {}): ReportWindow {
  return { from, to };
}
