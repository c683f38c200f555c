import { ListPage, showing, type ListPageProps } from '@/kit/listing/ListPage';
import { onlyPage, shownAs, type ListQuery } from '@/kit/listing/listView';
import { useListState } from '@/kit/listing/useListState';
import { useOpened } from '@/kit/listing/useOpened';

import { RecordDrawer, type RecordDetail } from './RecordDrawer';

type ListProps<Item> = Pick<ListPageProps<Item, object>, 'desc' | 'add' | 'row' | 'cols' | 'empty'>;

interface RecordListProps<Item extends { id: string }> extends ListProps<Item> {
  /** Where the user is: "Administration · Units of Measure". */
  place: string;
  /** Reads all records in one go. */
  query: ListQuery<readonly Item[]>;
  search: { placeholder: string; textOf: (item: Item) => string };
  /** Shown after the count. */
  countNote?: string;
  detail: (item: Item) => RecordDetail;
}

/** A page for the few records of one kind that a shop has: a list with a search, and a drawer for each record. */
export function RecordList<Item extends { id: string }>(props: RecordListProps<Item>) {
  const { place, query, search, empty, countNote = '', detail } = props;
  const list = useListState();
  const [opened, setOpened] = useOpened(query.data);

  const wanted = list.typed.trim().toLowerCase();
  const isWanted = (item: Item) => search.textOf(item).toLowerCase().includes(wanted);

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
      <RecordDrawer place={place} detail={opened && detail(opened)} onClose={() => setOpened(null)} />
    </>
  );
}
