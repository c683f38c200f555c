import { quietly, useWrite } from '@/client/cache/useWrite';
import { printAckOf, shareAckOf } from '@/printing/printPaymentAck';

const FAILURE = 'Could not make the acknowledgement';

export function usePrintAck() {
  return useWrite(printAckOf, [], quietly, FAILURE);
}

export function useShareAck() {
  return useWrite(
    ({ ids, title }: { ids: readonly string[]; title: string }) => shareAckOf(ids, title),
    [],
    quietly,
    FAILURE,
  );
}
