import { shiftOf } from '@/client/register/offlineSales';
import type { QueuedSale } from '@/client/register/OfflineStore';
import { useQueuedSales } from '@/client/register/useQueuedSales';
import { Note } from '@/kit/display/Note';
import { counted, peso } from '@/rules/fmt';

/** Offline sales of a shift that its server didn't take: their cash is in the drawer, but not in its summary. */
export function RefusedSales({ shiftId }: { shiftId: string }) {
  const { data = [] } = useQueuedSales();
  const left = data.filter((sale) => sale.status !== 'differing' && shiftOf(sale) === shiftId);
  const refused = left.filter(({ status }) => status !== 'waiting');
  // Only their answers may have been lost.
  const unsure = left.filter(({ status }) => status === 'waiting');
  return (
    <>
      {refused.length > 0 && (
        <Note
          text={`${sumOf(refused)} in the drawer isn’t counted here: the server refused ${counted(refused.length, 'sale')}. Send again before you close.`}
        />
      )}
      {unsure.length > 0 && (
        <Note
          text={`${sumOf(unsure)} in the drawer may not be counted here: the server hasn’t confirmed ${counted(unsure.length, 'sale')}.`}
        />
      )}
    </>
  );
}

function sumOf(sales: readonly QueuedSale[]): string {
  return peso(sales.reduce((sum, { totalAmount }) => sum + totalAmount, 0));
}
