import { Choice } from '@/kit/fields/Choice';
import type { PickItem } from '@/kit/picker/searchItems';

import { FilterBox, useFilterHeight } from './FilterBox';
import type { ListState } from './useListState';

interface FilterSelectProps<Name extends string> {
  list: ListState<Record<Name, string>>;
  /** The filter to set, to the id of an option or to the empty text. */
  of: Name;
  label: string;
  /** The label for no choice: "All statuses". */
  all: string;
  options: readonly PickItem[];
  /** Adds a search, for long lists. */
  searchable?: boolean;
}

/** A filter whose options are all known in advance. */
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
