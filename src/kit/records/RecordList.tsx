import Plus from 'lucide-react-native/icons/plus';
import { useState } from 'react';
import { View } from 'react-native';

import { useSyncStatus } from '@/client/register/useSyncStatus';
import { ActionButton } from '@/kit/controls/ActionButton';
import type { DrawerAction, DrawerBadge, DrawerModel, DrawerSection } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import type { Columns } from '@/kit/listing/columns';
import { Listing } from '@/kit/listing/Listing';
import { ListingIntro } from '@/kit/listing/ListingIntro';
import { listingOf } from '@/kit/listing/listingOf';
import { ListingRow, type ListingRowProps } from '@/kit/listing/ListingRow';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { useShellLayout } from '@/kit/shellLayout';

export interface RecordAction extends Omit<DrawerAction, 'loading'> {
  /** Asked first. The answer that acts is called like the action. */
  question?: { title: string; message: string };
  /** It changes nothing, so it needs no connection. */
  readOnly?: boolean;
}

/** What the drawer tells of a record. */
export interface RecordDetail {
  title: string;
  badges: readonly DrawerBadge[];
  rows: DrawerSection['rows'];
  /** Each closes the drawer first. */
  actions: readonly RecordAction[];
}

interface RecordListProps<Item extends { id: string }> {
  desc: string;
  /** Where the records are found: "Administration · Units of Measure". */
  place: string;
  /** For those who may. */
  add?: { label: string; onPress: () => void };
  /** The query that reads all of them at once. */
  list: { data?: readonly Item[]; error: unknown; isRefetching: boolean; refetch: () => unknown };
  search: { placeholder: string; textOf: (item: Item) => string };
  empty: { title: string; subtitle: string };
  /** Follows the count of what is shown. */
  countNote?: string;
  row: (item: Item) => Omit<ListingRowProps, 'id' | 'onPress' | 'onLongPress'>;
  cols?: Columns;
  detail: (item: Item) => RecordDetail;
}

/** A page for the few records of one kind that a shop keeps: a list to search, and a drawer for each. */
export function RecordList<Item extends { id: string }>(props: RecordListProps<Item>) {
  const { desc, place, add, list, search, empty, countNote = '', row, cols, detail } = props;
  const { tablet } = useShellLayout();
  const offline = useSyncStatus(({ online }) => !online);
  const { confirm, confirmSheet } = useConfirm();
  const [text, setText] = useState('');
  const [opened, setOpened] = useState<string | null>(null);

  const all = list.data ?? [];
  const wanted = text.trim().toLowerCase();
  const shown = all.filter((item) => search.textOf(item).toLowerCase().includes(wanted));
  const item = all.find(({ id }) => id === opened);
  const close = () => setOpened(null);

  const act = ({ question, label, onPress }: RecordAction) => {
    close();
    if (question) confirm({ ...question, subtitle: place, confirmLabel: label, onConfirm: onPress });
    else onPress();
  };
  const modelOf = ({ title, badges, rows, actions }: RecordDetail): DrawerModel => ({
    title,
    date: place,
    badges,
    items: [],
    totals: [],
    sections: [{ rows }],
    actions: actions.map((action) => ({
      key: action.key,
      label: action.label,
      variant: action.variant,
      disabled: action.disabled === true || (offline && action.readOnly !== true),
      onPress: () => act(action),
    })),
  });

  return (
    <View style={{ flex: 1 }}>
      <ListingIntro desc={desc}>
        {add && (
          <ActionButton variant="primary" icon={Plus} label={add.label} disabled={offline} onPress={add.onPress} />
        )}
      </ListingIntro>
      <Listing
        search={{ value: text, onChange: setText, onClear: () => setText(''), placeholder: search.placeholder }}
        {...listingOf(list)}
        empty={all.length === 0 ? empty : { title: 'No matches', subtitle: 'Adjust your search.' }}
        data={shown}
        keyExtractor={({ id }) => id}
        renderItem={({ item: shownItem }) => <ListingRow {...row(shownItem)} id={shownItem.id} onPress={setOpened} />}
        count={list.data && `Showing ${shown.length} of ${all.length}${countNote}`}
        cols={cols}
      />
      <TransactionDetailDrawer model={item ? modelOf(detail(item)) : null} tablet={tablet} onClose={close} />
      {confirmSheet}
    </View>
  );
}
