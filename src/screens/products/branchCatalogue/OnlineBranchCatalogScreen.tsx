import Store from 'lucide-react-native/icons/store';
import { useState } from 'react';

import type { BranchProductModel } from '@/client/products/branchProducts';
import { useBranchProducts } from '@/client/products/useBranchProducts';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ListPage } from '@/kit/listing/ListPage';
import { useListState } from '@/kit/listing/useListState';
import { activeRow } from '@/kit/records/activeState';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { peso } from '@/rules/fmt';
import { useCategoryPicker } from '@/screens/products/useCategoryPicker';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { AddSheet } from './AddSheet';
import { BranchPriceForm } from './BranchPriceForm';

/** What the current branch sells, and at which prices. */
export function OnlineBranchCatalogScreen() {
  const mayManage = useTerminalAuth(({ user }) => userHasPermission(user, 'products.branch.manage'));
  const list = useListState({ categoryId: '', active: '' });
  const { categoryId, active } = list.filters;
  const products = useBranchProducts(list.search, categoryId, active, list.page);
  const [edited, setEdited] = useState<BranchProductModel | null>(null);
  const [adding, setAdding] = useState(false);

  return (
    <OnlineScreen title="Branch catalog">
      <ListPage
        desc="Which products each branch sells"
        add={{ label: 'Add', needs: 'products.branch.manage', onPress: () => setAdding(true) }}
        list={list}
        query={products}
        search={{ placeholder: 'Search name or barcode' }}
        picker={useCategoryPicker(list)}
        segments={{
          of: 'active',
          options: [
            { key: '', label: 'All' },
            { key: '1', label: 'Active', dot: 'success' },
            { key: '0', label: 'Inactive', dot: 'muted' },
          ],
        }}
        row={productRow}
        cols={[2.2, 1.6, 0]}
        onOpen={mayManage ? setEdited : undefined}
        count="product"
        empty={{
          title: 'Nothing in this branch catalog',
          subtitle: mayManage ? 'Use Add to choose the products this branch sells.' : 'Ask a manager to add products.',
        }}
        noMatch={{ title: 'No matches', subtitle: 'Adjust your search or filter.' }}
      />
      <RecordSheet start={edited} onChange={setEdited}>
        {(product, close) => <BranchPriceForm product={product} onClose={close} />}
      </RecordSheet>
      <AddSheet visible={adding} onClose={() => setAdding(false)} />
    </OnlineScreen>
  );
}

function productRow({ name, defaultPrice, branchPrice, effectivePrice, isActive }: BranchProductModel) {
  return {
    icon: Store,
    title: name,
    meta:
      branchPrice === null
        ? `Using default ${peso(defaultPrice)}`
        : `Branch ${peso(branchPrice)} · default ${peso(defaultPrice)}`,
    value: peso(effectivePrice),
    ...activeRow(isActive, 'info'),
  };
}
