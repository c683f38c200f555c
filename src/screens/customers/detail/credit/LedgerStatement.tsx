import Printer from 'lucide-react-native/icons/printer';
import { useState } from 'react';
import { View } from 'react-native';

import type { ArStatement } from '@/client/customers/credit';
import type { CustomerAccount } from '@/client/customers/customers';
import { useArStatement } from '@/client/customers/useCredit';
import { Card } from '@/kit/Card';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Loaded } from '@/kit/detail/Loaded';
import { SumRow } from '@/kit/display/SumRow';
import { EmptyState } from '@/kit/EmptyState';
import { DateField } from '@/kit/fields/DateField';
import { FilterBox } from '@/kit/listing/FilterBox';
import { ListingFooter } from '@/kit/listing/ListingFooter';
import { ListingHead } from '@/kit/listing/ListingHead';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { isNoDate } from '@/rules/dateDigits';
import { fmt, peso } from '@/rules/fmt';

import { LedgerRows } from './LedgerRows';
import { StatementSheet } from './StatementSheet';

const ALL = { from: '', to: '' };
const PER_PAGE = 50;

/** The ledger of a period, from its opening to its closing balance. */
export function LedgerStatement({ customer }: { customer: CustomerAccount }) {
  const [typed, setTyped] = useState(ALL);
  const [{ from, to }, apply] = useState(ALL);
  const [printing, setPrinting] = useState(false);
  const statement = useArStatement(customer.id, from, to);
  return (
    <Card style={{ overflow: 'hidden' }}>
      <ListingHead>
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
          <Limit caption="From" value={typed.from} onChange={(day) => setTyped({ ...typed, from: day })} />
          <Limit caption="to" value={typed.to} onChange={(day) => setTyped({ ...typed, to: day })} />
          <View style={{ flexDirection: 'row', gap: 8 }}>
            <ActionButton
              variant="primary"
              label="Generate"
              disabled={Object.values(typed).some(isNoDate)}
              onPress={() => apply(typed)}
            />
            <ActionButton icon={Printer} label="Print / PDF" onPress={() => setPrinting(true)} />
          </View>
        </View>
        <Text size={12.5} weight="semibold" color="color-text-muted">
          {periodLabel(from, to)}
        </Text>
      </ListingHead>
      <Loaded q={statement}>{(ledger) => <Entries key={`${from} ${to}`} ledger={ledger} />}</Loaded>
      <StatementSheet visible={printing} customer={customer} onClose={() => setPrinting(false)} />
    </Card>
  );
}

interface LimitProps {
  caption: 'From' | 'to';
  value: string;
  onChange: (day: string) => void;
}

/** The first or the last day of the period. Its caption stands beside it where there is room. */
function Limit({ caption, value, onChange }: LimitProps) {
  const { tablet } = useShellLayout();
  const words = (
    <Text size={12.5} color="color-text-muted">
      {caption}
    </Text>
  );
  return (
    <>
      {tablet && words}
      <FilterBox>
        {!tablet && words}
        <DateField clearable label={`Statement ${caption.toLowerCase()}`} value={value} onChange={onChange} />
      </FilterBox>
    </>
  );
}

function Entries({ ledger: { opening, closing, charges, payments, entries } }: { ledger: ArStatement }) {
  const [page, turnTo] = useState(1);
  const lastPage = Math.max(1, Math.ceil(entries.length / PER_PAGE));
  const first = (Math.min(page, lastPage) - 1) * PER_PAGE;
  const before = entries[first - 1];
  return (
    <>
      <View style={{ paddingHorizontal: 14, paddingVertical: 10 }}>
        <SumRow label={before ? 'Brought forward' : 'Opening balance'} value={peso(before?.balance ?? opening)} />
      </View>
      <LedgerRows numbered entries={entries.slice(first, first + PER_PAGE)} />
      {entries.length === 0 && <EmptyState title="No ledger activity in this period." />}
      <View style={{ gap: 4, padding: 14 }}>
        <SumRow big label="Closing balance" value={peso(closing)} />
        <Text size={12.5} color="color-text-muted">
          {`Charges ${peso(charges)} · Payments ${peso(payments)}`}
        </Text>
      </View>
      {lastPage > 1 && <ListingFooter pager={{ page, lastPage, onChange: turnTo }} />}
    </>
  );
}

function periodLabel(from: string, to: string): string {
  if (from === '' && to === '') return 'All activity';
  return `${fmt.dateShort(from) || 'start'} – ${fmt.dateShort(to) || 'today'}`;
}
