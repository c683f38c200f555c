import { useRouter } from 'expo-router';
import Package from 'lucide-react-native/icons/package';
import Upload from 'lucide-react-native/icons/upload';
import { useState } from 'react';

import type { ProductModel } from '@/client/products/products';
import { stockTone } from '@/client/products/stockTone';
import { useProductList } from '@/client/products/useProducts';
import { useOffline } from '@/client/http/useOffline';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ActionButton } from '@/kit/controls/ActionButton';
import { STOCK_TONE } from '@/kit/drawer/toneTables';
import { ListPage } from '@/kit/listing/ListPage';
import { useListState } from '@/kit/listing/useListState';
import { useShellLayout } from '@/kit/shellLayout';
import { peso } from '@/rules/fmt';
import { productCode } from '@/rules/productCode';
import { ImportSheet } from '@/screens/products/import/ImportSheet';
import { useCategoryPicker } from '@/screens/products/useCategoryPicker';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { SelectionBar, type Selection } from './SelectionBar';

const NONE: Selection = new Map();

export function OnlineProductsScreen() {
  const router = useRouter();
  const { tablet } = useShellLayout();
  const { user } = useTerminalAuth();
  const offline = useOffline();
  const list = useListState({ categoryId: '' });
  const products = useProductList(list.search, list.filters.categoryId, list.page);
  const [selected, setSelected] = useState(NONE);
  const [importing, setImporting] = useState(false);

  const toggle = ({ id, name }: ProductModel) =>
    setSelected((before) => {
      const after = new Map(before);
      if (!after.delete(id)) after.set(id, name);
      return after;
    });
  const open = ({ id }: ProductModel) => router.push({ pathname: '/online/products/[id]', params: { id } });

  return (
    <OnlineScreen title="Products">
      <ListPage
        desc="Catalog, pricing and units"
        add={{
          label: 'Add product',
          needs: 'products.create',
          offline: true,
          onPress: () => router.push('/online/products/form'),
        }}
        actions={
          userHasPermission(user, 'products.create') && (
            <ActionButton icon={Upload} label="Import" disabled={offline} onPress={() => setImporting(true)} />
          )
        }
        list={list}
        query={products}
        search={{ placeholder: tablet ? 'Search name or barcode' : 'Search products', scans: true }}
        picker={useCategoryPicker(list)}
        notice={selected.size > 0 && <SelectionBar selected={selected} onDone={() => setSelected(NONE)} />}
        row={(product) => ({
          ...productRow(product),
          selected: selected.size > 0 ? selected.has(product.id) : undefined,
        })}
        cols={[2.4, 1.6, 0]}
        onOpen={selected.size > 0 ? toggle : open}
        onHold={userHasPermission(user, 'products.delete') ? toggle : undefined}
        empty={{ title: 'No products yet', subtitle: 'Add your first product to get started.' }}
        noMatch={{ title: 'No matches', subtitle: 'Adjust your search or filter.' }}
      />
      <ImportSheet visible={importing} onClose={() => setImporting(false)} />
    </OnlineScreen>
  );
}

function productRow(product: ProductModel) {
  const { tone, label } = stockTone(product);
  return {
    icon: Package,
    tone: 'info',
    title: product.name,
    meta: [productCode(product), product.categoryName, product.baseUnit].filter(Boolean).join(' · '),
    value: peso(product.effectivePrice),
    pill: label,
    pillTone: STOCK_TONE[tone],
    muted: !product.isActive,
  } as const;
}
