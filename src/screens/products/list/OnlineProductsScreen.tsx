import { useRouter } from 'expo-router';
import Layers from 'lucide-react-native/icons/layers';
import Package from 'lucide-react-native/icons/package';
import Plus from 'lucide-react-native/icons/plus';
import Upload from 'lucide-react-native/icons/upload';
import { useState } from 'react';
import { View } from 'react-native';

import { stockTone, type ProductModel } from '@/client/products/ProductModel';
import { useCategories } from '@/client/products/useCategories';
import { useProductList } from '@/client/products/useProducts';
import { useSyncStatus } from '@/client/register/useSyncStatus';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ActionButton } from '@/kit/controls/ActionButton';
import { STOCK_TONE } from '@/kit/drawer/toneTables';
import type { FilterTagProps } from '@/kit/listing/FilterTag';
import { Listing } from '@/kit/listing/Listing';
import { ListingIntro } from '@/kit/listing/ListingIntro';
import { listingOf } from '@/kit/listing/listingOf';
import { ListingRow } from '@/kit/listing/ListingRow';
import { useDebouncedSearch } from '@/kit/listing/useDebouncedSearch';
import { PickSheet } from '@/kit/picker/PickSheet';
import { BarcodeScanner } from '@/kit/scanner/BarcodeScanner';
import { useShellLayout } from '@/kit/shellLayout';
import { fmt, peso } from '@/rules/fmt';
import { productCode } from '@/rules/productCode';
import { ImportSheet } from '@/screens/products/import/ImportSheet';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { SelectionBar, type Selection } from './SelectionBar';

const COLUMNS = [2.4, 1.6, 0] as const;
const NONE: Selection = new Map();

export function OnlineProductsScreen() {
  const router = useRouter();
  const { tablet } = useShellLayout();
  const { user } = useTerminalAuth();
  const offline = useSyncStatus(({ online }) => !online);
  const mayCreate = userHasPermission(user, 'products.create');
  const maySelect = userHasPermission(user, 'products.delete');

  const [page, setPage] = useState(1);
  const [categoryId, setCategoryId] = useState('');
  const { q, setQ, search, clear } = useDebouncedSearch({ onCommit: () => setPage(1) });
  const [selected, setSelected] = useState(NONE);
  const [open, setOpen] = useState<'category' | 'scanner' | 'import' | null>(null);
  const close = () => setOpen(null);

  const list = useProductList(search, categoryId, page);
  const products = list.data?.rows ?? [];
  // Its last page may be gone with the products that were on it.
  const lastPage = list.data?.lastPage ?? 1;
  if (page > lastPage && list.isSuccess && !list.isPlaceholderData) setPage(lastPage);
  const categories = useCategories().data ?? [];
  const category = categories.find(({ id }) => id === categoryId)?.name;
  const filter = (id: string) => {
    setCategoryId(id);
    setPage(1);
  };
  const tags: FilterTagProps[] = [];
  if (search !== '') tags.push({ label: `“${search}”`, onClear: clear });
  if (categoryId !== '') tags.push({ label: category ?? 'Category', onClear: () => filter('') });

  const toggle = (id: string) =>
    setSelected((before) => {
      const after = new Map(before);
      const name = products.find((product) => product.id === id)?.name;
      if (!after.delete(id) && name !== undefined) after.set(id, name);
      return after;
    });
  const press = (id: string) => {
    if (selected.size > 0) toggle(id);
    else router.push({ pathname: '/online/products/[id]', params: { id } });
  };

  return (
    <OnlineScreen title="Products">
      <View style={{ flex: 1 }}>
        <ListingIntro desc="Catalog, pricing and units">
          {mayCreate && (
            <>
              <ActionButton icon={Upload} label="Import" disabled={offline} onPress={() => setOpen('import')} />
              <ActionButton
                variant="primary"
                icon={Plus}
                label="Add product"
                onPress={() => router.push('/online/products/form')}
              />
            </>
          )}
        </ListingIntro>
        <Listing
          search={{
            value: q,
            onChange: setQ,
            onClear: clear,
            placeholder: tablet ? 'Search name or barcode' : 'Search products',
            onScan: () => setOpen('scanner'),
          }}
          picker={{
            icon: Layers,
            label: category ?? 'All categories',
            a11y: `Category filter: ${category ?? 'All categories'}`,
            active: categoryId !== '',
            expanded: open === 'category',
            onPress: () => setOpen('category'),
          }}
          tags={tags}
          notice={selected.size > 0 && <SelectionBar selected={selected} onDone={() => setSelected(NONE)} />}
          {...listingOf(list)}
          empty={
            tags.length > 0
              ? { title: 'No matches', subtitle: 'Adjust your search or filter.' }
              : { title: 'No products yet', subtitle: 'Add your first product to get started.' }
          }
          data={products}
          keyExtractor={({ id }) => id}
          extraData={selected}
          renderItem={({ item }) => (
            <ListingRow
              {...productRow(item)}
              selected={selected.size > 0 ? selected.has(item.id) : undefined}
              onPress={press}
              onLongPress={maySelect ? toggle : undefined}
            />
          )}
          count={list.data && `Showing ${products.length} of ${fmt.count(list.data.total)}`}
          pager={{ page, lastPage, onChange: setPage }}
          cols={COLUMNS}
        />
      </View>
      <PickSheet
        visible={open === 'category'}
        title="Category"
        allowNone="All categories"
        items={categories.map(({ id, name }) => ({ id, label: name }))}
        value={categoryId}
        onPick={filter}
        onClose={close}
      />
      <BarcodeScanner
        visible={open === 'scanner'}
        mode="single"
        title="Scan to find"
        hint="Point at a product barcode"
        onScan={(code) => {
          setQ(code);
          close();
        }}
        onClose={close}
      />
      <ImportSheet visible={open === 'import'} onClose={close} />
    </OnlineScreen>
  );
}

function productRow(product: ProductModel) {
  const { tone, label } = stockTone(product);
  return {
    id: product.id,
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
