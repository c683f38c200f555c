import { DateField } from '@/kit/fields/DateField';
import { useShellLayout } from '@/kit/shellLayout';

import { FilterBox, TABLET_FILTER_HEIGHT } from './FilterBox';
import type { ListState } from './useListState';

/** The first and the last day of a list, each open where it is empty. */
export function FilterDates({ list }: { list: ListState<{ from: string; to: string }> }) {
  const { tablet } = useShellLayout();
  const { from, to } = list.filters;
  const look = { bad: from !== '' && to !== '' && from > to, height: tablet ? TABLET_FILTER_HEIGHT : undefined };
  return (
    <>
      <FilterBox>
        <DateField label="From date" value={from} onChange={(day) => list.choose({ from: day })} {...look} />
      </FilterBox>
      <FilterBox>
        <DateField label="To date" value={to} onChange={(day) => list.choose({ to: day })} {...look} />
      </FilterBox>
    </>
  );
}
