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
  /** For more than a handful. */
  searchable?: boolean;
}

/** A filter with options that are all at hand. */
export function FilterSelect<Name extends string>({
  list,
  of,
  label,
  all,
  options,
  searchable,
}: FilterSelectProps<Name>) {
  const height = useFilterHeight();
  return (
    <FilterBox>
      <Choice
        label={label}
        none={all}
        options={options}
        searchable={searchable}
        value={list.filters[of]}
        height={height}
        onPick={(id) => list.choose({ [of]: id } as Record<Name, string>)}
      />
    </FilterBox>
  );
}
