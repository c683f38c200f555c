import { View } from 'react-native';

import { canReverse, entryText, type LedgerEntry } from '@/client/customers/credit';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Cell } from '@/kit/detail/Cell';
import { HeadRow } from '@/kit/detail/HeadRow';
import { RowBox } from '@/kit/detail/RowBox';
import { titleCase } from '@/kit/detail/wording';
import { ActedRow, type RowAction } from '@/kit/listing/ActedRow';
import { ListingRow } from '@/kit/listing/ListingRow';
import { useShellLayout } from '@/kit/shellLayout';
import { fmt, peso } from '@/rules/fmt';

interface LedgerRowsProps {
  entries: readonly LedgerEntry[];
  /** Shows the number of each entry instead of its type. */
  numbered?: boolean;
  onReverse?: (entry: LedgerEntry) => void;
}

const MONEY = 104;
const DATE = 80;
const KIND = 96;
const ACTION = 76;
/** The least room for the descriptions beside all others. */
const NARROWEST = 850;

/** The changes of the balance, as a table where there is room for one. */
export function LedgerRows({ entries, numbered = false, onReverse }: LedgerRowsProps) {
  const wide = useShellLayout().room >= NARROWEST;
  const actionOf = (entry: LedgerEntry) =>
    onReverse && canReverse(entry) ? { label: 'Reverse', onPress: () => onReverse(entry) } : undefined;
  if (!wide) {
    return entries.map((entry) => <LedgerLine key={entry.id} entry={entry} action={actionOf(entry)} />);
  }
  return (
    <>
      {entries.length > 0 && (
        <HeadRow
          cols={[
            { l: 'Date', w: DATE },
            { l: numbered ? 'Entry #' : 'Type', w: KIND },
            { l: 'Description' },
            { l: 'Debit', w: MONEY, right: true },
            { l: 'Credit', w: MONEY, right: true },
            { l: 'Balance', w: MONEY, right: true },
            ...(onReverse ? [{ l: '', w: ACTION }] : []),
          ]}
        />
      )}
      {entries.map((entry) => {
        const { id, entryNo, type, date, debit, credit, balance } = entry;
        const action = actionOf(entry);
        return (
          <RowBox key={id}>
            <Cell w={DATE}>{fmt.dateShort(date)}</Cell>
            <Cell w={KIND} mono={numbered}>
              {numbered ? entryNo : titleCase(type)}
            </Cell>
            <Cell numberOfLines={3}>{entryText(entry)}</Cell>
            <Cell mono right w={MONEY}>
              {debit > 0 ? peso(debit) : '—'}
            </Cell>
            <Cell mono right w={MONEY} color={credit > 0 ? 'color-success' : 'color-text'}>
              {credit > 0 ? peso(credit) : '—'}
            </Cell>
            <Cell mono right w={MONEY} weight="bold">
              {peso(balance)}
            </Cell>
            {onReverse && <View style={{ width: ACTION }}>{action && <ActionButton {...action} />}</View>}
          </RowBox>
        );
      })}
    </>
  );
}

function LedgerLine({ entry, action }: { entry: LedgerEntry; action: RowAction | undefined }) {
  const { id, entryNo, type, date, debit, credit, balance, isVoid } = entry;
  return (
    <ActedRow action={action}>
      <ListingRow
        id={id}
        tone="muted"
        title={titleCase(type)}
        meta={[fmt.dateShort(date), entryNo].filter(Boolean).join(' · ')}
        extra={entryText(entry)}
        value={credit > 0 ? peso(-credit) : peso(debit)}
        valueTone={credit > 0 ? 'success' : undefined}
        pill={`bal ${peso(balance)}`}
        muted={isVoid}
      />
    </ActedRow>
  );
}
