import { dayWindow, firstParam } from '@/localapi/core/params';
import type { Query } from '@/localapi/core/Router';

/** From the first timestamp up to the second, exclusive. */
export interface ReportWindow {
  from: string;
  to: string;
}

/**
 * The period of a report: the business days from `fromDay` to `toDay`, both included. An invalid day sets no limit on
 * its side.
 */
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

/** The end of a period in which records with exactly the current time still count. */
export function justAfter(now: Date): string {
  return new Date(now.getTime() + 1).toISOString();
}
