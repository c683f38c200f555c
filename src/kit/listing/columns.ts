import { createContext } from 'react';

/** How the title, meta and extra columns share the width of a row. A last share of 0 hides the extra column. */
export type Columns = readonly [title: number, meta: number, extra: number];

export const DEFAULT_COLUMNS: Columns = [2.2, 1.5, 0.9];

/** Provided around rows that are aligned in columns. */
export const ColumnsContext = createContext<Columns | null>(null);
