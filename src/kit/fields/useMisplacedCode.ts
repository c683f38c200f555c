import { useContext } from 'react';

import { notify } from '@/platform/notices';

import { ScannedCodeContext } from './ScannedCodeContext';

/** What becomes of a code that was scanned into a field for something else, once that holds again what it did. */
export function useMisplacedCode(): (code: string) => void {
  return useContext(ScannedCodeContext) ?? tell;
}

function tell(): void {
  notify('info', 'That was a barcode', 'What stood in the field is back.');
}
