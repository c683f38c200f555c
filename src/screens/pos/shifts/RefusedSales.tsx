import { shiftOf } from '@/client/register/offlineSales';
import { useQueuedSales } from '@/client/register/useQueuedSales';
import { Note } from '@/kit/display/Note';
import { counted, peso } from '@/rules/fmt';

/** Offline sales of a shift that its server didn't take: their cash is in the drawer, but not in its summary. */
export function RefusedSales({ shiftId }: { shiftId: string }) {
  const { data = [] } = useQueuedSales();
  const refused = data.filter((sale) => sale.status !== 'differing' && shiftOf(sale) === shiftId);
  if (refused.length === 0) return null;
  const amount = peso(refused.reduce((sum, { totalAmount }) => sum + totalAmount, 0));
  const sales = counted(refused.length, 'sale');
  return (
    <Note
      text={`${amount} in the drawer isn’t counted here: the server refused ${sales}. Send again before you close.`}
    />
  );
}
