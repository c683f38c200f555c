import { View } from 'react-native';

import { DateField } from '@/kit/fields/DateField';
import { useShellLayout } from '@/kit/shellLayout';
import { isNoDate } from '@/rules/dateDigits';

import { FilterBox, useFilterHeight } from './FilterBox';
import type { ListState } from './useListState';

interface FilterDatesProps {
  list: ListState<{ from: string; to: string }>;
  /** What the two are called. */
  from?: string;
  to?: string;
}

/**
 * The first and the last day of a list. An empty one sets no limit, and what is no date changes none. The two always
 * stay side by side.
 */
export function FilterDates({ list, from: first = 'From date', to: last = 'To date' }: FilterDatesProps) {
  const { tablet } = useShellLayout();
  const height = useFilterHeight();
  const { from, to } = list.filters;
  const look = { clearable: true, bad: from !== '' && to !== '' && from > to, height };
  const choose = (change: Partial<{ from: string; to: string }>) => {
    if (!Object.values(change).some(isNoDate)) list.choose(change);
  };
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8, flexGrow: tablet ? 0 : 1, flexShrink: 1 }}>
      <FilterBox>
        <DateField label={first} value={from} onChange={(day) => choose({ from: day })} {...look} />
      </FilterBox>
      <FilterBox>
        <DateField label={last} value={to} onChange={(day) => choose({ to: day })} {...look} />
      </FilterBox>
    </View>
  );
}
