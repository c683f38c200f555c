import { useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback, useState } from 'react';

import { STOCKK } from '@/client/cache/queryKeys';
import { refreshOutdated } from '@/client/cache/refreshOutdated';
import type { StockFilter, StockRowModel } from '@/client/inventory/stockLevels';
import { useLowStockCount, useStockLevels } from '@/client/inventory/useStockLevels';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Listing } from '@/kit/listing/Listing';
import { ListingIntro } from '@/kit/listing/ListingIntro';
import { listingOf } from '@/kit/listing/listingOf';
import { ListingRow } from '@/kit/listing/ListingRow';
import { useDebouncedSearch } from '@/kit/listing/useDebouncedSearch';
import { BarcodeScanner } from '@/kit/scanner/BarcodeScanner';
import { isLocalBackend } from '@/rules/activeMode';
import { counted } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { BatchesSheet } from './BatchesSheet';
import { stockRow } from './stockRow';

const COLUMNS = [2.2, 1.6, 0] as const;
const NOTHING = { '': 'No stock rows', low: 'Nothing is low', out: 'Nothing is out of stock' };

export function OnlineStockScreen() {
  return (
    <OnlineScreen title="Stock levels">
      <StockLevels />
    </OnlineScreen>
  );
}

/** What is on the shelf. */
function StockLevels() {
  const { search: initial } = useLocalSearchParams<{ search?: string }>();
  const mayOpen = useTerminalAuth(({ user }) => userHasPermission(user, 'products.read'));
  const [filter, setFilter] = useState<StockFilter>('');
  const [page, setPage] = useState(1);
  const { q, setQ, search, clear } = useDebouncedSearch({ initial, onCommit: () => setPage(1) });
  const [scanning, setScanning] = useState(false);
  const [opened, setOpened] = useState<StockRowModel | null>(null);

  const levels = useStockLevels(search, filter, page);
  const { data } = levels;
  const { data: counts } = useLowStockCount();
  useFocusEffect(
    useCallback(() => {
      refreshOutdated(STOCKK.list(search, filter, page), 30_000);
      refreshOutdated(STOCKK.counts, 60_000);
    }, [search, filter, page]),
  );
  const rows = data?.rows ?? [];
  const open = (id: string) => setOpened(rows.find((row) => row.id === id) ?? null);

  return (
    <>
      <ListingIntro desc="On-hand stock, low-stock and out-of-stock items" />
      <Listing
        search={{
          value: q,
          onChange: setQ,
          onClear: clear,
          placeholder: 'Search products',
          onScan: () => setScanning(true),
        }}
        segments={{
          value: filter,
          options: [
            { key: '', label: 'All' },
            { key: 'low', label: 'Low stock', dot: 'warning', count: counts?.low },
            { key: 'out', label: 'Out of stock', dot: 'danger', count: counts?.out },
          ],
          onChange: (key) => {
            setFilter(key === 'low' || key === 'out' ? key : '');
            setPage(1);
          },
        }}
        tags={search === '' ? [] : [{ label: `“${search}”`, onClear: clear }]}
        {...listingOf(levels)}
        empty={{
          title: NOTHING[filter],
          subtitle: isLocalBackend()
            ? 'Stock you receive appears here.'
            : 'Stock received on the web or desktop appears here.',
        }}
        data={rows}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <ListingRow {...stockRow(item)} onPress={mayOpen ? open : undefined} />}
        count={data && counted(data.total, 'item')}
        pager={{ page, lastPage: data?.lastPage ?? 1, onChange: setPage }}
        cols={COLUMNS}
      />
      <BarcodeScanner
        visible={scanning}
        mode="single"
        title="Scan to find"
        hint="Point at a product barcode"
        onScan={(code) => {
          setScanning(false);
          setQ(code);
        }}
        onClose={() => setScanning(false)}
      />
      <BatchesSheet row={opened} onClose={() => setOpened(null)} />
    </>
  );
}
