import { useRouter } from 'expo-router';
import Package from 'lucide-react-native/icons/package';
import Plus from 'lucide-react-native/icons/plus';
import Truck from 'lucide-react-native/icons/truck';
import { useState } from 'react';
import { View } from 'react-native';

import type { Option, ReceiptSummary } from '@/client/inventory/goodsReceipts';
import { useReceipts } from '@/client/inventory/useReceiving';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Listing } from '@/kit/listing/Listing';
import { ListingIntro } from '@/kit/listing/ListingIntro';
import { listingOf } from '@/kit/listing/listingOf';
import { ListingRow } from '@/kit/listing/ListingRow';
import { useDebouncedSearch } from '@/kit/listing/useDebouncedSearch';
import { receiptDocName } from '@/rules/activeMode';
import { counted, fmt, peso } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { statusPill } from '@/screens/inventory/receiving/receiptTexts';
import { SupplierSheet } from '@/screens/inventory/receiving/SupplierSheet';

/** The deliveries of the shop, newest first. */
export function OnlineReceivingScreen() {
  const router = useRouter();
  const [status, setStatus] = useState('');
  const [page, setPage] = useState(1);
  const [supplier, setSupplier] = useState<Option | null>(null);
  const [choosing, setChoosing] = useState(false);
  const { q, setQ, search, clear } = useDebouncedSearch({ onCommit: () => setPage(1) });
  const receipts = useReceipts({ status, search, supplierId: supplier?.id ?? '', page });
  const { data } = receipts;
  const { rows = [], counts, lastPage = 1 } = data ?? {};

  const choose = (choice: Option | null) => {
    setSupplier(choice);
    setPage(1);
  };
  const open = (id: string) => router.push({ pathname: '/online/goods-receipt/[id]', params: { id } });
  const supplierLabel = supplier?.name ?? 'All suppliers';
  const narrowed = search !== '' || supplier !== null;

  return (
    <OnlineScreen title={receiptDocName('Title')}>
      <View style={{ flex: 1 }}>
        <ListingIntro desc="Incoming deliveries from suppliers">
          <ActionButton
            variant="primary"
            icon={Plus}
            label="Receive stock"
            onPress={() => router.push('/online/receive-new')}
          />
        </ListingIntro>
        <Listing
          search={{ value: q, onChange: setQ, onClear: clear, placeholder: 'Search receipts' }}
          picker={{
            icon: Truck,
            label: supplierLabel,
            a11y: `Supplier filter: ${supplierLabel}`,
            active: supplier !== null,
            expanded: choosing,
            onPress: () => setChoosing(true),
          }}
          segments={{
            value: status,
            onChange: (next) => {
              setStatus(next);
              setPage(1);
            },
            options: [
              { key: '', label: 'All', dot: 'brand', count: counts?.all },
              { key: 'draft', label: 'Drafts', dot: 'muted', count: counts?.draft },
              { key: 'confirmed', label: 'Received', dot: 'success', count: counts?.confirmed },
            ],
          }}
          tags={[
            ...(search === '' ? [] : [{ label: `“${search}”`, onClear: clear }]),
            ...(supplier ? [{ label: supplier.name, onClear: () => choose(null) }] : []),
          ]}
          data={rows}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <ReceiptRow receipt={item} onPress={open} />}
          cols={COLUMNS}
          {...listingOf(receipts)}
          empty={
            narrowed
              ? { title: 'No matching receipts', subtitle: 'Try another search or supplier.' }
              : {
                  title: status === 'draft' ? 'No drafts' : 'No receipts',
                  subtitle: 'Record deliveries from suppliers here.',
                }
          }
          count={data && counted(data.total, 'receipt')}
          pager={{ page, lastPage, onChange: setPage }}
        />
      </View>
      <SupplierSheet
        visible={choosing}
        none="All suppliers"
        value={supplier?.id ?? ''}
        onPick={choose}
        onClose={() => setChoosing(false)}
      />
    </OnlineScreen>
  );
}

const COLUMNS = [1, 2.2, 0] as const;

function ReceiptRow({ receipt, onPress }: { receipt: ReceiptSummary; onPress: (id: string) => void }) {
  const { id, receiptNo, supplier, lines, receivedDate, total, status } = receipt;
  const { label, tone } = statusPill(status);
  const facts = [supplier ?? 'No supplier', lines !== null && counted(lines, 'line'), fmt.dateShort(receivedDate)];
  return (
    <ListingRow
      id={id}
      icon={Package}
      tone={tone}
      title={receiptNo ?? 'Receipt'}
      meta={facts.filter(Boolean).join(' · ')}
      value={peso(total)}
      pill={label}
      onPress={onPress}
    />
  );
}
