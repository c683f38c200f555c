import { Choice } from '@/kit/fields/Choice';
import type { PickItem } from '@/kit/picker/searchItems';

import { FilterBox, useFilterHeight } from './FilterBox';
import type { ListState } from './useListState';

interface FilterSelectProps<Name extends string> {
  list: ListState<Record<Name, string>>;
  /** The filter that it sets: to the id of an option, or to the empty text. */
  of: Name;
  label: string;
  /** Stands for no choice: "All statuses". */
  all: string;
  options: readonly PickItem[];
}

/** A filter with a handful of options. */
export function FilterSelect<Name extends string>({ list, of, label, all, options }: FilterSelectProps<Name>) {
  const height = useFilterHeight();
  return (
    <FilterBox>
      <Choice
        label={label}
        none={all}
        options={options}
        value={list.filters[of]}
        height={height}
        onPick={(id) => list.choose({ [of]: id } as Record<Name, string>)}
      />
    </FilterBox>
  );
}
