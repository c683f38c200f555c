import { useState } from 'react';

import { useDebouncedSearch } from './useDebouncedSearch';

/** What a list asks for, and how that changes. */
export interface ListState<Filters> {
  /** The text in the search field. */
  typed: string;
  type: (text: string) => void;
  /** The text to search for. It follows the typing after a pause. */
  search: string;
  clearSearch: () => void;
  filters: Filters;
  choose: (change: Partial<Filters>) => void;
  /** Puts filters back to what the page opened with. */
  reset: (names: readonly (keyof Filters)[]) => void;
  /** Some filter differs from what the page opened with. */
  filtered: boolean;
  /** Starts at 1, and returns there with each new search or filter. */
  page: number;
  turnTo: (page: number) => void;
}

/**
 * The whole state of a list. Its search can start from the page's address, where the first of several values counts.
 */
export function useListState<Filters extends object>(
  filtersAtFirst: Filters = {} as Filters,
  searchAtFirst: string | readonly string[] = '',
): ListState<Filters> {
  const [initial = ''] = [searchAtFirst].flat();
  const [start, setStart] = useState(filtersAtFirst);
  const [filters, setFilters] = useState(start);
  const [page, turnTo] = useState(1);
  const { q, setQ, search, clear } = useDebouncedSearch({ initial, onCommit: () => turnTo(1) });

  const choose = (change: Partial<Filters>) => {
    // Several filters may be cleared at once.
    setFilters((now) => ({ ...now, ...change }));
    turnTo(1);
  };
  const reset = (names: readonly (keyof Filters)[]) => {
    const before: Partial<Filters> = {};
    for (const name of names) before[name] = start[name];
    choose(before);
  };
  const filtered = JSON.stringify(filters) !== JSON.stringify(start);
  // After midnight, a list of today's sales goes on with those of the new day.
  if (JSON.stringify(filtersAtFirst) !== JSON.stringify(start)) {
    setStart(filtersAtFirst);
    if (!filtered) choose(filtersAtFirst);
  }
  return { typed: q, type: setQ, search, clearSearch: clear, filters, choose, reset, filtered, page, turnTo };
}
