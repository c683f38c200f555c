import { Choice, type ChoiceProps } from '@/kit/fields/Choice';

import { FilterBox, useFilterHeight } from './FilterBox';
import type { ListState } from './useListState';

interface FilterSelectProps<Name extends string> extends Pick<
  ChoiceProps,
  'options' | 'searchable' | 'onOpen' | 'loading' | 'error'
> {
  list: ListState<Record<Name, string>>;
  /** The filter to set, to the id of an option or to the empty text. */
  of: Name;
  label: string;
  /** The label for no choice: "All statuses". */
  all: string;
}

/** A filter with a list of options. */
export function FilterSelect<Name extends string>({ list, of, label, all, ...choice }: FilterSelectProps<Name>) {
  const height = useFilterHeight();
  return (
    <FilterBox>
      <Choice
        label={label}
        none={all}
        {...choice}
        active={list.filters[of] !== ''}
        value={list.filters[of]}
        height={height}
        onPick={(id) => list.choose({ [of]: id } as Record<Name, string>)}
      />
    </FilterBox>
  );
}
