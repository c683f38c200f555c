import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import Coins from 'lucide-react-native/icons/coins';
import Truck from 'lucide-react-native/icons/truck';
import Undo2 from 'lucide-react-native/icons/undo-2';
import { useState } from 'react';
import { View } from 'react-native';

import { ActionButton } from '@/kit/controls/ActionButton';
import { Cell } from '@/kit/detail/Cell';
import { CellGrid } from '@/kit/detail/CellGrid';
import { DetailCard } from '@/kit/detail/DetailCard';
import { DetailSkeleton } from '@/kit/detail/DetailSkeleton';
import { FieldGrid } from '@/kit/detail/FieldGrid';
import { HeadRow } from '@/kit/detail/HeadRow';
import { Loaded } from '@/kit/detail/Loaded';
import { RailCard } from '@/kit/detail/RailCard';
import { RowBox } from '@/kit/detail/RowBox';
import { Section } from '@/kit/detail/Section';
import { StackBar } from '@/kit/detail/StackBar';
import { StatTile } from '@/kit/detail/StatTile';
import { TotalRow } from '@/kit/detail/TotalRow';
import { UnderlineTabs } from '@/kit/detail/UnderlineTabs';
import { Text } from '@/kit/Text';

import { Exhibit, Shelf } from './Shelf';

const PRESETS = ['order', 'invoice', 'goodsReceipt', 'batch'] as const;
const TABS = [
  { value: 'items', label: 'Items', icon: ClipboardList },
  { value: 'payments', label: 'Payments', icon: Coins },
  { value: 'delivery', label: 'Delivery receipts', icon: Truck },
  { value: 'returns', label: 'Returns and exchanges', icon: Undo2 },
] as const;
const LINES = [
  { name: 'Paracetamol 500 mg, box of one hundred tablets', quantity: '120', total: '₱18,240.00' },
  { name: 'Soap', quantity: '2', total: '₱48.00' },
];
const COLUMNS = [{ l: 'Product' }, { l: 'Qty', w: 44, right: true }, { l: 'Total', w: 96, right: true }];
const AGING = [
  { v: 62_000, c: '#16a37b' },
  { v: 0, c: '#3b82f6' },
  { v: 18_000, c: '#d97706' },
  { v: 9000, c: '#f43f5e' },
];
const QUERY = { data: undefined, error: null, refetch: () => {} };

export function DetailGallery() {
  const [preset, setPreset] = useState<(typeof PRESETS)[number]>();
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('items');
  if (preset) return <DetailSkeleton preset={preset} />;
  return (
    <Shelf>
      <Exhibit row title="DetailSkeleton">
        {PRESETS.map((name) => (
          <ActionButton key={name} label={name} onPress={() => setPreset(name)} />
        ))}
      </Exhibit>
      <Exhibit title="DetailCard with UnderlineTabs and a table">
        <DetailCard title="Order lines" count="2 items" right={<ActionButton label="Edit" />}>
          <UnderlineTabs tabs={TABS} value={tab} onChange={setTab} />
          <HeadRow cols={COLUMNS} />
          {LINES.map(({ name, quantity, total }, index) => (
            <RowBox key={name} last={index === LINES.length - 1}>
              <Cell weight="medium">{name}</Cell>
              <Cell right w={44}>
                {quantity}
              </Cell>
              <Cell mono right w={96} weight="semibold">
                {total}
              </Cell>
            </RowBox>
          ))}
        </DetailCard>
      </Exhibit>
      <Exhibit title="StatTile: in a row, and two to a row">
        <View style={{ flexDirection: 'row', gap: 8 }}>
          <StatTile label="On hand" value="1130000.50" />
          <StatTile label="Reserved" value="24" tone="low" />
          <StatTile label="Expired" value="3" tone="out" />
        </View>
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
          <StatTile grid label="Available" value="1,177" tone="ok" />
          <StatTile grid label="Expiring in 30 days" value="96" tone="orange" />
          <StatTile grid label="Stock value at cost" value="₱1,284,350.75" />
        </View>
      </Exhibit>
      <Exhibit title="FieldGrid, Section and CellGrid">
        <FieldGrid
          fields={[
            { l: 'Order number', v: 'SO-000184', mono: true },
            { l: 'Payment terms', v: 'Net 30' },
            { l: 'Delivery address', v: '14 Mabini Street, Poblacion, San Isidro, Nueva Ecija' },
            { l: 'Remarks', v: '' },
          ]}
        />
        <Section title="Lot A-1024">
          <CellGrid
            cells={[
              { l: 'Received', v: '1,000' },
              { l: 'Sold', v: '820' },
              { l: 'Remaining', v: '180' },
              { l: 'Average cost', v: '₱12,345.60' },
            ]}
          />
        </Section>
      </Exhibit>
      <Exhibit title="RailCard, TotalRow and StackBar">
        <RailCard title="Totals">
          <TotalRow l="Total" v="₱89,000.00" big />
          <TotalRow l="Paid" v="₱62,000.00" tone="color-success" />
          <TotalRow
            l="Balance due after the credit note of the returned goods"
            v="−₱13,422,600.00"
            tone="color-danger"
          />
          <View style={{ gap: 8, padding: 14 }}>
            <StackBar parts={AGING} />
            <StackBar height={10} parts={[{ v: 0, c: '#16a37b' }]} />
          </View>
        </RailCard>
      </Exhibit>
      <Exhibit title="Loaded: waiting, failed, and with data after a failed refresh">
        <Loaded q={QUERY}>{() => null}</Loaded>
        <Loaded q={{ ...QUERY, error: new Error('The ledger could not be read.') }}>{() => null}</Loaded>
        <Loaded q={{ ...QUERY, data: 'The ledger as it was read last.', error: new Error('No connection.') }}>
          {(text) => <Text>{text}</Text>}
        </Loaded>
      </Exhibit>
    </Shelf>
  );
}
