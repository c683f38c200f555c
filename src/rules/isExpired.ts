import { phDayKey } from './businessTime';

/** Whether goods are past their last day, on which they still sell. A server may add a time to that day. */
export function isExpired(lastDay: string | null, today = phDayKey(Date.now())): boolean {
  return lastDay !== null && lastDay !== '' && lastDay.slice(0, 10) < today;
}
