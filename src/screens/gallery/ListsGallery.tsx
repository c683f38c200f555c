import { keepPreviousData, useQuery } from '@tanstack/react-query';
import Receipt from 'lucide-react-native/icons/receipt';
import { useState, type PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Chip } from '@/kit/controls/Chip';
import { capitalize } from '@/kit/detail/wording';
import { INVOICE_TONE } from '@/kit/drawer/toneTables';
import { IntroHostContext, type Intro } from '@/kit/listing/IntroHostContext';
import { ListingSkeleton } from '@/kit/listing/ListingSkeleton';
import { ListPage } from '@/kit/listing/ListPage';
import { Segments } from '@/kit/listing/Segments';
import { useListState } from '@/kit/listing/useListState';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { peso } from '@/rules/fmt';

import { findSampleSales, type SampleSale } from './sampleSales';
import { SampleSaleDrawer } from './SampleSaleDrawer';

const STATUSES = [
  { key: '', label: 'All', count: 10_000 },
  { key: 'paid', label: 'Paid', dot: 'success', count: 5001 },
  { key: 'partial', label: 'Partial', dot: 'warning' },
  { key: 'overdue', label: 'Overdue', dot: 'danger' },
  { key: 'draft', label: 'Draft', dot: 'muted', count: 0 },
] as const;

const STOCK = [
  { key: '', label: 'All' },
  { key: 'low', label: 'Low stock', dot: 'warning', count: 124 },
  { key: 'out', label: 'Out of stock', dot: 'danger', count: 8 },
] as const;

export function ListsGallery() {
  const { tablet } = useShellLayout();
  return tablet ? (
    <TitleFrame>
      <SalesList />
    </TitleFrame>
  ) : (
    <SalesList />
  );
}

/** Shows a page's description and actions in its own title row, as the app's frame does on tablets. */
function TitleFrame({ children }: PropsWithChildren) {
  const [intro, setIntro] = useState<Intro>();
  return (
    <>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 14, paddingTop: 12 }}>
        <View style={{ flex: 1 }}>
          <Text size={18} weight="semibold">
            Transactions
          </Text>
          <Text size={12.5} color="color-text-muted">
            {intro?.desc}
          </Text>
        </View>
        {intro?.actions}
      </View>
      <IntroHostContext value={setIntro}>{children}</IntroHostContext>
    </>
  );
}

/** A list page as screens build it. The search "fail" fails. */
function SalesList() {
  const { tablet } = useShellLayout();
  const list = useListState({ status: '', perPage: 50 });
  const { status, perPage } = list.filters;
  const sales = useQuery({
    queryKey: ['gallery', 'sales', list.search, status, list.page, perPage],
    queryFn: () => findSampleSales(list.search, status, list.page, perPage),
    retry: false,
    placeholderData: keepPreviousData,
  });
  const [stock, setStock] = useState('');
  const [selected, setSelected] = useState('');
  const [opened, setOpened] = useState<string | null>(null);
  const [placeholder, setPlaceholder] = useState(false);

  const everything = (
    <Chip
      label="All on one page"
      selected={perPage > 50}
      onPress={() => list.choose({ perPage: perPage > 50 ? 50 : 10_000 })}
    />
  );

  if (placeholder) return <ListingSkeleton />;
  return (
    <>
      <ListPage
        desc="Sales and what is still owed"
        add={{ label: 'New', onPress: () => setPlaceholder(true) }}
        list={list}
        query={sales}
        search={{ placeholder: 'Search sales', scans: true }}
        segments={{ of: 'status', options: STATUSES }}
        filters={
          <>
            {!tablet && <Segments value={stock} options={STOCK} onChange={setStock} />}
            {everything}
          </>
        }
        filtersLabel="Advanced filters"
        tags={[{ label: capitalize(status), of: ['status'] }]}
        row={(sale) => ({ ...saleRow(sale), selected: selected === '' ? undefined : selected === sale.id })}
        cols={[2, 1.7, 0.8]}
        onOpen={({ id }) => setOpened(id)}
        onHold={({ id }) => setSelected(id)}
        count="sale"
        empty={{ title: 'No sales match', subtitle: 'Try clearing the filters.' }}
      />
      <SampleSaleDrawer id={opened} onClose={() => setOpened(null)} />
    </>
  );
}

function saleRow({ number, customer, product, status, total }: SampleSale) {
  return {
    icon: Receipt,
    tone: INVOICE_TONE[status] ?? 'muted',
    title: number,
    meta: customer,
    extra: product,
    value: peso(total),
    pill: capitalize(status),
    muted: status === 'void',
  };
}
