import { View } from 'react-native';

import { DateField } from '@/kit/fields/DateField';
import { useShellLayout } from '@/kit/shellLayout';

import { FilterBox, useFilterHeight } from './FilterBox';
import type { ListState } from './useListState';

/** The first and the last day of a list. An empty one sets no limit. The two always stay side by side. */
export function FilterDates({ list }: { list: ListState<{ from: string; to: string }> }) {
  const { tablet } = useShellLayout();
  const height = useFilterHeight();
  const { from, to } = list.filters;
  const look = { clearable: true, bad: from !== '' && to !== '' && from > to, height };
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8, flexGrow: tablet ? 0 : 1, flexShrink: 1 }}>
      <FilterBox>
        <DateField label="From date" value={from} onChange={(day) => list.choose({ from: day })} {...look} />
      </FilterBox>
      <FilterBox>
        <DateField label="To date" value={to} onChange={(day) => list.choose({ to: day })} {...look} />
      </FilterBox>
    </View>
  );
}
