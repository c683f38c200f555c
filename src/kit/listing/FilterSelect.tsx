import { useState } from 'react';

import { Select } from '@/kit/fields/Select';
import { PickSheet } from '@/kit/picker/PickSheet';
import type { PickItem } from '@/kit/picker/searchItems';
import { useShellLayout } from '@/kit/shellLayout';

import { FilterBox, TABLET_FILTER_HEIGHT } from './FilterBox';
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
  const { tablet } = useShellLayout();
  const [picking, setPicking] = useState(false);
  const value = list.filters[of];
  return (
    <FilterBox>
      <Select
        label={label}
        placeholder={all}
        value={options.find(({ id }) => id === value)?.label ?? ''}
        height={tablet ? TABLET_FILTER_HEIGHT : undefined}
        onPress={() => setPicking(true)}
      />
      <PickSheet
        searchable={false}
        visible={picking}
        title={label}
        allowNone={all}
        items={options}
        value={value}
        onPick={(id) => list.choose({ [of]: id } as Record<Name, string>)}
        onClose={() => setPicking(false)}
      />
    </FilterBox>
  );
}
