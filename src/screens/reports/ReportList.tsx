import { View } from 'react-native';

import { Cap } from '@/kit/entry/Cap';
import { Figure } from '@/kit/Figure';
import { FilterBox } from '@/kit/listing/FilterBox';
import { FilterSelect } from '@/kit/listing/FilterSelect';
import { ListCard } from '@/kit/listing/ListCard';
import { Segments } from '@/kit/listing/Segments';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { fmt } from '@/rules/fmt';

import { pagerInfo } from './pagerInfo';
import type { ReportSection } from './ReportModel';

/** The rows behind the figures of a report. */
export function ReportList({ section }: { section: ReportSection }) {
  const { icon, list, query, search, chips, selects } = section;
  const { tablet } = useShellLayout();
  return (
    <ListCard
      list={list}
      query={query}
      head={<Head section={section} />}
      search={search === undefined ? undefined : { placeholder: search }}
      segments={chips && { of: 'chip', options: chips }}
      filters={selects?.map(({ of, ...select }) => (
        <FilterBox key={of}>
          {!tablet && <Cap>{select.label.toUpperCase()}</Cap>}
          <View style={{ flexDirection: 'row' }}>
            <FilterSelect list={list} of={of} searchable={select.options.length > 8} {...select} />
          </View>
        </FilterBox>
      ))}
      filtersLabel="Advanced filters"
      tags={selects?.map(({ of, options }) => ({
        label: options.find(({ id }) => id === list.filters[of])?.label ?? '',
        of: [of],
      }))}
      row={({ open: _open, ...row }) => ({ ...row, icon })}
      cols={section.cols}
      canOpen={({ open }) => open !== undefined}
      onOpen={({ open }) => open?.()}
      count={({ page, perPage = 25, total }) => pagerInfo(page, perPage, total)}
      empty={section.empty}
      retry="Try again"
    />
  );
}

function Head({ section: { title, query, total, modes } }: { section: ReportSection }) {
  const { tablet } = useShellLayout();
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent: 'space-between',
        gap: 8,
        paddingHorizontal: 14,
        paddingTop: 12,
      }}
    >
      <Text size={15} weight="bold" accessibilityRole="header" style={{ flexShrink: 1 }}>
        {title}
        {query.data && (
          <Text size={12} color="color-text-muted">
            {` · ${fmt.count(query.data.total)}`}
          </Text>
        )}
      </Text>
      {total !== undefined && (
        <Figure size={14} weight="bold">
          {total}
        </Figure>
      )}
      {modes && (
        <View style={{ flexGrow: 1, maxWidth: tablet ? 280 : '100%' }}>
          <Segments {...modes} />
        </View>
      )}
    </View>
  );
}
