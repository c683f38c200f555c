import { useRouter } from 'expo-router';
import Package from 'lucide-react-native/icons/package';
import Truck from 'lucide-react-native/icons/truck';

import { receivingNeeds, type Option, type ReceiptSummary } from '@/client/inventory/goodsReceipts';
import { useReceipts } from '@/client/inventory/useReceiving';
import { ListPage } from '@/kit/listing/ListPage';
import { useListState } from '@/kit/listing/useListState';
import { receiptDocName } from '@/rules/activeMode';
import { counted, fmt, peso } from '@/rules/fmt';
import { statusPill } from '@/screens/inventory/receiving/receiptTexts';
import { SupplierSheet } from '@/screens/inventory/receiving/SupplierSheet';
import { OnlineScreen } from '@/shell/OnlineScreen';

interface Filters {
  status: string;
  supplier: Option | null;
}

/** The deliveries of the shop, newest first. */
export function OnlineReceivingScreen() {
  const router = useRouter();
  const list = useListState<Filters>({ status: '', supplier: null });
  const { search, page } = list;
  const { status, supplier } = list.filters;
  const receipts = useReceipts({ status, search, supplierId: supplier?.id ?? '', page });
  const counts = receipts.data?.counts;
  const narrowed = search !== '' || supplier !== null;

  return (
    <OnlineScreen title={receiptDocName('Title')}>
      <ListPage
        desc="Incoming deliveries from suppliers"
        add={{
          label: 'Receive stock',
          needs: receivingNeeds(),
          offline: true,
          onPress: () => router.push('/online/receive-new'),
        }}
        list={list}
        query={receipts}
        search={{ placeholder: 'Search receipts' }}
        picker={{
          of: 'supplier',
          icon: Truck,
          name: 'Supplier',
          all: 'All suppliers',
          chosen: supplier?.name ?? '',
          renderSheet: (sheet) => (
            <SupplierSheet
              {...sheet}
              none="All suppliers"
              value={supplier?.id ?? ''}
              onPick={(choice) => list.choose({ supplier: choice })}
            />
          ),
        }}
        segments={{
          of: 'status',
          options: [
            { key: '', label: 'All', dot: 'brand', count: counts?.all },
            { key: 'draft', label: 'Drafts', dot: 'muted', count: counts?.draft },
            { key: 'confirmed', label: 'Received', dot: 'success', count: counts?.confirmed },
          ],
        }}
        row={receiptRow}
        cols={[1, 2.2, 0]}
        onOpen={({ id }) => router.push({ pathname: '/online/goods-receipt/[id]', params: { id } })}
        count="receipt"
        empty={
          narrowed
            ? { title: 'No matching receipts', subtitle: 'Try another search or supplier.' }
            : {
                title: status === 'draft' ? 'No drafts' : 'No receipts',
                subtitle: 'Record deliveries from suppliers here.',
              }
        }
      />
    </OnlineScreen>
  );
}

function receiptRow({ receiptNo, supplier, lines, receivedDate, total, status }: ReceiptSummary) {
  const { label, tone } = statusPill(status);
  const facts = [supplier ?? 'No supplier', lines !== null && counted(lines, 'line'), fmt.dateShort(receivedDate)];
  return {
    icon: Package,
    tone,
    title: receiptNo ?? 'Receipt',
    meta: facts.filter(Boolean).join(' · '),
    value: peso(total),
    pill: label,
  };
}
