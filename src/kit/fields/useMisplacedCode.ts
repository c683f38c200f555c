import { useContext } from 'react';

import { notify } from '@/platform/notices';

import { ScannedCodeContext } from './ScannedCodeContext';

/** What happens to a code that was scanned into an unrelated field, once that field has its old value back. */
export function useMisplacedCode(): (code: string) => void {
  return useContext(ScannedCodeContext) ?? tell;
}

function tell(): void {
  notify('info', 'That was a barcode', 'What stood in the field is back.');
}
