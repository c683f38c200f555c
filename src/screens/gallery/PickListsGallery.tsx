import { useState } from 'react';

import { Button } from '@/kit/controls/Button';
import { Select } from '@/kit/fields/Select';
import { PickSheet } from '@/kit/picker/PickSheet';
import { SearchField } from '@/kit/picker/SearchField';
import { Text } from '@/kit/Text';
import { notify } from '@/platform/notices';

import { Exhibit, Shelf } from './Shelf';

const CATEGORIES = ['Medicines', 'Vitamins', 'Milk', 'Snacks'].map((label) => ({ id: label, label }));
const PRODUCTS = Array.from({ length: 5000 }, (_, index) => ({
  id: String(index),
  label: `Product ${index + 1}`,
  sub: index % 3 === 0 ? undefined : `SKU-${(index * 7919) % 10_007}`,
}));

export function PickListsGallery() {
  const [open, setOpen] = useState<'category' | 'product' | 'several' | null>(null);
  const [category, setCategory] = useState('');
  const [product, setProduct] = useState('41');
  const [search, setSearch] = useState('');
  const [wanted, setWanted] = useState('');
  const close = () => setOpen(null);
  return (
    <Shelf>
      <Exhibit title="SearchField">
        <SearchField value={search} onChangeText={setSearch} placeholder="Search products" />
        <SearchField value="Paracetamol" onChangeText={setSearch} placeholder="Search medicines" />
      </Exhibit>
      <Exhibit title="PickSheet">
        <Select label="Category" value={category || 'All categories'} onPress={() => setOpen('category')} />
        <Select
          label="Product"
          value={PRODUCTS.find(({ id }) => id === product)?.label ?? 'No product'}
          onPress={() => setOpen('product')}
        />
        <Button variant="secondary" label="Add products" onPress={() => setOpen('several')} />
        <Text size={12} color="color-text-muted">
          The product lists hold 5,000 entries.
        </Text>
      </Exhibit>

      <PickSheet
        visible={open === 'category'}
        title="Category"
        items={CATEGORIES}
        searchable={false}
        allowNone="All categories"
        value={category}
        onPick={setCategory}
        onClose={close}
      />
      <PickSheet
        visible={open === 'product'}
        title="Product"
        items={PRODUCTS}
        allowNone="No product"
        value={product}
        onPick={setProduct}
        onClose={close}
      />
      <PickSheet
        multi
        visible={open === 'several'}
        title="Add products"
        items={PRODUCTS.filter(({ label }) => label.includes(wanted))}
        onSearch={setWanted}
        confirmLabel="Add"
        onConfirm={(ids) => {
          close();
          notify('success', `Added: ${ids.join(', ')}`);
        }}
        onClose={close}
      />
    </Shelf>
  );
}
