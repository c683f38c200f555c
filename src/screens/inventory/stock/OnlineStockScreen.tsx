import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';

import type { StockFilter, StockRowModel } from '@/client/inventory/stockLevels';
import { useLowStockCount, useStockLevels } from '@/client/inventory/useStockLevels';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ListPage } from '@/kit/listing/ListPage';
import { useListState } from '@/kit/listing/useListState';
import { isLocalBackend } from '@/rules/activeMode';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { BatchesSheet } from './BatchesSheet';
import { stockRow } from './stockRow';

const NOTHING = { '': 'No stock rows', low: 'Nothing is low', out: 'Nothing is out of stock' };

/** What is on the shelf. */
export function OnlineStockScreen() {
  const { search } = useLocalSearchParams<{ search?: string }>();
  const mayOpen = useTerminalAuth(({ user }) => userHasPermission(user, 'products.read'));
  const list = useListState<{ filter: StockFilter }>({ filter: '' }, search);
  const { filter } = list.filters;
  const levels = useStockLevels(list.search, filter, list.page);
  const { data: counts } = useLowStockCount();
  const [opened, setOpened] = useState<StockRowModel | null>(null);

  return (
    <OnlineScreen title="Stock levels">
      <ListPage
        desc="On-hand stock, low-stock and out-of-stock items"
        list={list}
        query={levels}
        search={{ placeholder: 'Search products', scans: true }}
        segments={{
          of: 'filter',
          options: [
            { key: '', label: 'All' },
            { key: 'low', label: 'Low stock', dot: 'warning', count: counts?.low },
            { key: 'out', label: 'Out of stock', dot: 'danger', count: counts?.out },
          ],
        }}
        row={stockRow}
        cols={[2.2, 1.6, 0]}
        onOpen={mayOpen ? setOpened : undefined}
        count="item"
        empty={{
          title: NOTHING[filter],
          subtitle: isLocalBackend()
            ? 'Stock you receive appears here.'
            : 'Stock received on the web or desktop appears here.',
        }}
      />
      <BatchesSheet row={opened} onClose={() => setOpened(null)} />
    </OnlineScreen>
  );
}
