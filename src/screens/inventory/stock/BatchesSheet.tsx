import { useRouter } from 'expo-router';

import type { StockRowModel } from '@/client/inventory/stockLevels';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { useShellLayout } from '@/kit/shellLayout';
import { fmt } from '@/rules/fmt';
import { BatchList } from '@/screens/products/detail/BatchList';

/** The lots behind a stock level. */
export function BatchesSheet({ row, onClose }: { row: StockRowModel | null; onClose: () => void }) {
  const { tablet } = useShellLayout();
  const router = useRouter();
  const openMovements = (id: string) => {
    onClose();
    router.push({ pathname: '/online/products/movements', params: { id } });
  };
  const model = row && {
    title: row.name,
    date: [row.code, `${fmt.qty(row.qtyOnHand)} on hand`].filter(Boolean).join(' · '),
    badges: [],
    items: [],
    totals: [],
    actions: [
      {
        key: 'movements',
        label: 'Stock movements',
        variant: 'outline',
        onPress: () => openMovements(row.productId),
      } as const,
    ],
  };
  return (
    <TransactionDetailDrawer model={model} tablet={tablet} onClose={onClose}>
      {row && <BatchList productId={row.productId} gridStats />}
    </TransactionDetailDrawer>
  );
}
