import { useState } from 'react';

import { useSyncStatus } from '@/client/register/useSyncStatus';
import type { DrawerAction, DrawerBadge, DrawerModel, DrawerSection } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { ListPage, showing, type ListPageProps } from '@/kit/listing/ListPage';
import { onlyPage, shownAs, type ListQuery } from '@/kit/listing/listView';
import { useListState } from '@/kit/listing/useListState';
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

type ListProps<Item> = Pick<ListPageProps<Item, object>, 'desc' | 'add' | 'row' | 'cols' | 'empty'>;

interface RecordListProps<Item extends { id: string }> extends ListProps<Item> {
  /** Where the records are found: "Administration · Units of Measure". */
  place: string;
  /** Reads all of them at once. */
  query: ListQuery<readonly Item[]>;
  search: { placeholder: string; textOf: (item: Item) => string };
  /** Follows the count of what is shown. */
  countNote?: string;
  detail: (item: Item) => RecordDetail;
}

/** A page for the few records of one kind that a shop keeps: a list to search, and a drawer for each. */
export function RecordList<Item extends { id: string }>(props: RecordListProps<Item>) {
  const { place, query, search, empty, countNote = '', detail } = props;
  const { tablet } = useShellLayout();
  const offline = useSyncStatus(({ online }) => !online);
  const { confirm, confirmSheet } = useConfirm();
  const list = useListState();
  const [opened, setOpened] = useState<Item | null>(null);
  const close = () => setOpened(null);

  const wanted = list.typed.trim().toLowerCase();
  const isWanted = (item: Item) => search.textOf(item).toLowerCase().includes(wanted);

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
    <>
      <ListPage
        {...props}
        list={list}
        query={shownAs(query, (all) => onlyPage(all.filter(isWanted), all.length))}
        search={{ placeholder: search.placeholder, onDevice: true }}
        onOpen={setOpened}
        count={(page) => showing(page) + countNote}
        noMatch={query.data?.length === 0 ? empty : { title: 'No matches', subtitle: 'Adjust your search.' }}
      />
      <TransactionDetailDrawer model={opened && modelOf(detail(opened))} tablet={tablet} onClose={close} />
      {confirmSheet}
    </>
  );
}
