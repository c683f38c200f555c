import { useRouter } from 'expo-router';
import Undo2 from 'lucide-react-native/icons/undo-2';
import { useState } from 'react';

import type { ReturnRow } from '@/client/orders/returns';
import { useReturns } from '@/client/orders/useReturns';
import { FilterDates } from '@/kit/listing/FilterDates';
import { ListPage } from '@/kit/listing/ListPage';
import { rangeLabel } from '@/kit/listing/rangeLabel';
import { useListState } from '@/kit/listing/useListState';
import { fmt, peso } from '@/rules/fmt';
import { PosTransactionDrawer } from '@/screens/pos/history/PosTransactionDrawer';
import { useSees } from '@/shell/menu/useSees';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { RETURN_STATUS, returnCreditLabel, returnReasonLabel } from './returnWords';

/** The returns of register sales and orders, newest first. */
export function ReturnsScreen() {
  const router = useRouter();
  const sees = useSees();
  const list = useListState({ status: '', from: '', to: '' });
  const { filters, search, page } = list;
  const returns = useReturns({ ...filters, search, page });
  const [saleId, setSaleId] = useState<string | null>(null);
  const open = ({ source, referenceId: id }: ReturnRow) => {
    if (source === 'pos') setSaleId(id);
    else router.push({ pathname: '/online/order/[id]', params: { id } });
  };

  return (
    <OnlineScreen title="Returns">
      <ListPage
        desc="Refunds and exchanges against receipts"
        list={list}
        query={returns}
        search={{ placeholder: 'Search return no.', autoCapitalize: 'characters' }}
        segments={{
          of: 'status',
          options: [
            { key: '', label: 'All' },
            { key: 'pending', label: 'Pending', dot: 'warning' },
            { key: 'processing', label: 'Processing', dot: 'info' },
            { key: 'completed', label: 'Completed', dot: 'success' },
            { key: 'rejected', label: 'Rejected', dot: 'danger' },
          ],
        }}
        filtersLabel="Advanced filters"
        filters={<FilterDates list={list} />}
        tags={[
          { label: RETURN_STATUS[filters.status]?.label ?? '', of: ['status'] },
          { label: rangeLabel(filters.from, filters.to), of: ['from', 'to'] },
        ]}
        row={returnRow}
        keyOf={({ source, id }) => `${source}:${id}`}
        cols={[1.6, 1.6, 1.4]}
        onOpen={open}
        canOpen={({ source }) => sees(source === 'pos' ? 'sale' : 'orders')}
        count="return"
        empty={{ title: 'No returns', subtitle: 'Start a return from a sale or order; it appears here.' }}
        noMatch={{ title: 'No returns', subtitle: 'No returns match — try clearing filters.' }}
      />
      <PosTransactionDrawer id={saleId} onClose={() => setSaleId(null)} />
    </OnlineScreen>
  );
}

function returnRow({ status, returnNo, date, source, ...row }: ReturnRow) {
  const { label, tone } = RETURN_STATUS[status] ?? { label: status, tone: 'muted' as const };
  const meta = [fmt.dateShort(date), source === 'pos' ? 'POS' : 'Order', row.referenceNo, row.customerName];
  return {
    icon: Undo2,
    tone,
    title: returnNo,
    meta: meta.filter(Boolean).join(' · '),
    extra: [returnReasonLabel(row.reason), returnCreditLabel(row.creditAction)].filter(Boolean).join(' · '),
    value: peso(row.total),
    pill: label,
  };
}
