import { barcodeKey } from '@/rules/barcode';

const ANY_CODE_MS = 400;
const SAME_CODE_MS = 1400;

export interface AcceptedScan {
  code: string;
  at: number;
}

/** The code to report, or null if the camera still sees the previous one. `last` is null after each opening. */
export function acceptScan(last: AcceptedScan | null, decoded: string, at: number): AcceptedScan | null {
  const code = barcodeKey(decoded);
  if (code === '') return null;
  const since = last ? at - last.at : Infinity;
  return since < (code === last?.code ? SAME_CODE_MS : ANY_CODE_MS) ? null : { code, at };
}
