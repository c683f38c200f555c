import { barcodeKey } from '@/rules/barcode';

const ANY_CODE_MS = 400;
const SAME_CODE_MS = 1400;

export interface AcceptedScan {
  code: string;
  at: number;
  /** When everything that it caused was done. Until then, a busy phone may still tell that it saw the same code. */
  done: number;
}

/** The code to report, or null if the camera still sees the previous one. `last` is null after each opening. */
export function acceptScan(last: AcceptedScan | null, decoded: string, at: number): AcceptedScan | null {
  const code = barcodeKey(decoded);
  if (code === '') return null;
  const isSoon = last && (code === last.code ? at - last.done < SAME_CODE_MS : at - last.at < ANY_CODE_MS);
  return isSoon ? null : { code, at, done: Infinity };
}
