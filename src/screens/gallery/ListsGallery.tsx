import { keepPreviousData, useQuery } from '@tanstack/react-query';
import Funnel from 'lucide-react-native/icons/funnel';
import Plus from 'lucide-react-native/icons/plus';
import Receipt from 'lucide-react-native/icons/receipt';
import { useState, type PropsWithChildren } from 'react';
import { View } from 'react-native';

import { apiErrorMessage } from '@/client/http/errors';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Chip } from '@/kit/controls/Chip';
import { capitalize } from '@/kit/detail/wording';
import { INVOICE_TONE } from '@/kit/drawer/toneTables';
import { IntroHostContext, type Intro } from '@/kit/listing/IntroHostContext';
import { Listing } from '@/kit/listing/Listing';
import { ListingIntro } from '@/kit/listing/ListingIntro';
import { ListingRow, type ListingRowProps } from '@/kit/listing/ListingRow';
import { ListingSkeleton } from '@/kit/listing/ListingSkeleton';
import { Segments } from '@/kit/listing/Segments';
import { useDebouncedSearch } from '@/kit/listing/useDebouncedSearch';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { counted, peso } from '@/rules/fmt';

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
  const [page, setPage] = useState(1);
  const [perPage, setPerPage] = useState(50);
  const [status, setStatus] = useState('');
  const [stock, setStock] = useState('');
  const [filtersOpen, setFiltersOpen] = useState(false);
  const [selected, setSelected] = useState('');
  const [opened, setOpened] = useState<string | null>(null);
  const [placeholder, setPlaceholder] = useState(false);
  const { q, setQ, search, clear } = useDebouncedSearch({ onCommit: () => setPage(1) });

  const sales = useQuery({
    queryKey: ['gallery', 'sales', search, status, page, perPage],
    queryFn: () => findSampleSales(search, status, page, perPage),
    placeholderData: keepPreviousData,
    retry: false,
  });
  const { rows = [], total = 0, lastPage = 1 } = sales.data ?? {};
  const items = rows.map((sale) => rowOf(sale, selected));

  const chooseStatus = (key: string) => {
    setStatus(key);
    setPage(1);
  };
  const tags = [
    ...(search === '' ? [] : [{ label: `“${search}”`, onClear: clear }]),
    ...(status === '' ? [] : [{ label: capitalize(status), onClear: () => chooseStatus('') }]),
  ];
  const everything = (
    <Chip
      label="All on one page"
      selected={perPage > 50}
      onPress={() => {
        setPerPage(perPage > 50 ? 50 : 10_000);
        setPage(1);
      }}
    />
  );

  if (placeholder) return <ListingSkeleton />;
  return (
    <View style={{ flex: 1 }}>
      <ListingIntro desc="Sales and what is still owed">
        <ActionButton label="New" icon={Plus} variant="primary" onPress={() => setPlaceholder(true)} />
      </ListingIntro>
      <Listing
        search={{
          value: q,
          onChange: setQ,
          onClear: clear,
          placeholder: 'Search sales',
          onScan: () => setQ('SI-000042'),
        }}
        picker={{
          icon: tablet ? undefined : Funnel,
          label: 'Filters',
          a11y: 'Advanced filters',
          active: perPage > 50,
          expanded: filtersOpen,
          onPress: () => setFiltersOpen(!filtersOpen),
        }}
        segments={{ value: status, options: STATUSES, onChange: chooseStatus }}
        filters={tablet ? everything : undefined}
        notice={
          !tablet && filtersOpen ? (
            <View style={{ gap: 12, padding: 12 }}>
              <Segments value={stock} options={STOCK} onChange={setStock} />
              <View style={{ flexDirection: 'row' }}>{everything}</View>
            </View>
          ) : undefined
        }
        tags={tags}
        loading={sales.isPending}
        error={sales.error && !sales.data ? apiErrorMessage(sales.error) : undefined}
        onRetry={() => void sales.refetch()}
        empty={{ title: 'No sales match', subtitle: 'Try clearing the filters.' }}
        data={items}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <ListingRow {...item} onPress={setOpened} onLongPress={setSelected} />}
        refreshing={sales.isRefetching}
        onRefresh={() => void sales.refetch()}
        count={sales.data && counted(total, 'sale')}
        pager={{ page, lastPage, onChange: setPage }}
        cols={[2, 1.7, 0.8]}
      />
      <SampleSaleDrawer id={opened} onClose={() => setOpened(null)} />
    </View>
  );
}

function rowOf({ id, number, customer, product, status, total }: SampleSale, selected: string): ListingRowProps {
  return {
    id,
    icon: Receipt,
    tone: INVOICE_TONE[status] ?? 'muted',
    title: number,
    meta: customer,
    extra: product,
    value: peso(total),
    pill: capitalize(status),
    muted: status === 'void',
    selected: selected === '' ? undefined : selected === id,
  };
}
