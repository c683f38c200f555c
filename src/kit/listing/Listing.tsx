import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, type ReactNode } from 'react';
import { View } from 'react-native';

import { EmptyState } from '@/kit/EmptyState';
import { ErrorState } from '@/kit/ErrorState';
import { useShellLayout } from '@/kit/shellLayout';
import { useThemeColor } from '@/kit/theme/tokens';

import { ColumnsContext, DEFAULT_COLUMNS, type Columns } from './columns';
import { ListingCard } from './ListingCard';
import { ListingFooter, type Pager } from './ListingFooter';
import { ListingRowsSkeleton } from './ListingRowsSkeleton';
import { ListingTools, type ListingToolsProps } from './ListingTools';

type RowCallbacks<Item> = Pick<
  FlashListProps<Item>,
  'keyExtractor' | 'renderItem' | 'extraData' | 'refreshing' | 'onRefresh'
>;

interface ListingProps<Item> extends ListingToolsProps, RowCallbacks<Item> {
  data: readonly Item[];
  /** Between the tools and the rows. */
  notice?: ReactNode;
  loading?: boolean;
  /** Given only while there are no rows: a failed refresh keeps those on screen. */
  error?: string;
  onRetry?: () => void;
  empty?: { title: string; subtitle?: string };
  /** How many there are in all, with their noun. */
  count?: string;
  pager?: Pager;
  /** How the rows' columns share the width on tablets. */
  cols?: Columns;
}

/** A list page. It takes the room that the page has left, and fetches nothing by itself. */
export function Listing<Item>(props: ListingProps<Item>) {
  const { search, picker, segments, filters, tags, notice, count = '', pager } = props;
  const border = useThemeColor('color-border');
  const hasTools = Boolean(search ?? picker ?? segments ?? filters) || (tags?.length ?? 0) > 0;
  return (
    <ListingCard
      tools={
        hasTools ? (
          <ListingTools search={search} picker={picker} segments={segments} filters={filters} tags={tags} />
        ) : undefined
      }
    >
      {Boolean(notice) && <View style={{ borderBottomWidth: 1, borderBottomColor: border }}>{notice}</View>}
      <View style={{ flex: 1 }}>
        <ListingBody {...props} />
      </View>
      {(count !== '' || (pager && pager.lastPage > 1)) && <ListingFooter count={count} pager={pager} />}
    </ListingCard>
  );
}

/** New rows at the top of a refreshed list must show. */
const STAY_AT_TOP = { disabled: true };

function ListingBody<Item>(props: ListingProps<Item>) {
  const { data, loading = false, error, onRetry, empty, pager, segments, tags, cols = DEFAULT_COLUMNS } = props;
  const { tablet } = useShellLayout();
  const list = useRef<FlashListRef<Item>>(null);

  // Another page or filter is another list, though the last one's rows may stay until it has loaded.
  const view = JSON.stringify([pager?.page, segments?.value, tags?.map(({ label }) => label)]);
  const shownView = useRef(view);
  useEffect(() => {
    if (shownView.current === view) return;
    shownView.current = view;
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [view]);

  if (error !== undefined) return <ErrorState message={error} onRetry={onRetry} />;
  if (loading) return <ListingRowsSkeleton />;
  if (data.length === 0) return <EmptyState title={empty?.title ?? ''} subtitle={empty?.subtitle} />;
  return (
    <ColumnsContext value={tablet ? cols : null}>
      <FlashList
        ref={list}
        data={data}
        keyExtractor={props.keyExtractor}
        renderItem={props.renderItem}
        extraData={props.extraData}
        refreshing={props.refreshing}
        onRefresh={props.onRefresh}
        keyboardShouldPersistTaps="handled"
        maintainVisibleContentPosition={STAY_AT_TOP}
      />
    </ColumnsContext>
  );
}
