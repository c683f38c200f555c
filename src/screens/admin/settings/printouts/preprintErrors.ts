import type { PrintoutForm } from '@/client/settings/tenantSettings';
import { readNumber } from '@/rules/readNumber';

const MOST = 10;

/** The print can be shifted by up to a centimetre each way. */
export function preprintErrors({ preprintEnabled, offsetX, offsetY }: PrintoutForm) {
  return preprintEnabled ? { offsetX: problemOf(offsetX), offsetY: problemOf(offsetY) } : {};
}

function problemOf(offset: string): string | undefined {
  const millimetres = readNumber(offset, 0);
  const fits = millimetres !== 'unreadable' && Math.abs(millimetres) <= MOST;
  return fits ? undefined : 'Between −10 and 10 mm';
}
