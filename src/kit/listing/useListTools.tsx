import Funnel from 'lucide-react-native/icons/funnel';
import { useState, type ReactNode } from 'react';
import { View } from 'react-native';

import type { IconType } from '@/kit/IconType';
import { BarcodeScanner } from '@/kit/scanner/BarcodeScanner';
import { useShellLayout } from '@/kit/shellLayout';

import type { ListingToolsProps, Search } from './ListingTools';
import type { SegmentOption } from './SegmentOption';
import type { ListState } from './useListState';

/** The search and filters that a page defines. */
export interface ListTools<Filters> {
  list: ListState<Filters>;
  search?: Pick<Search, 'placeholder' | 'autoCapitalize'> & {
    /** Adds a button that fills in the search with the camera. */
    scans?: boolean;
    /** The page filters its rows itself while somebody types. */
    onDevice?: boolean;
  };
  /** A filter with few choices, always visible. */
  segments?: SegmentsOf<Filters>;
  /** A filter with many choices. */
  picker?: PickedFilter<Filters>;
  /** All other filters: beside the search on tablets, otherwise behind a button. */
  filters?: ReactNode;
  /** What a screen reader calls that button. */
  filtersLabel?: string;
  /** What is filtered, and by which filters. Without a label there is no tag. */
  tags?: readonly { label: string; of: readonly (keyof Filters)[] }[];
}

type SegmentsOf<Filters> = {
  [Name in keyof Filters]: { of: Name; options: readonly (SegmentOption & { key: Filters[Name] })[] };
}[keyof Filters];

interface PickedFilter<Filters> {
  of: keyof Filters;
  icon: IconType;
  /** "Category". */
  name: string;
  /** "All categories". */
  all: string;
  /** The name of the chosen option, or an empty text. */
  chosen: string;
  renderSheet: (sheet: { visible: boolean; onClose: () => void }) => ReactNode;
}

/** Connects the tools of a list with its state, and remembers which of them are open. */
export function useListTools<Filters extends object>(words: ListTools<Filters>) {
  const { list, search, segments, picker, filters, filtersLabel = 'Filters', tags = [] } = words;
  const { tablet } = useShellLayout();
  const [open, setOpen] = useState<'choices' | 'scanner' | null>(null);
  const close = () => setOpen(null);
  const isOpen = open === 'choices';

  const searched = search?.onDevice ? list.typed.trim() : list.search;
  const chosen = [...(picker ? [{ label: picker.chosen, of: [picker.of] }] : []), ...tags].filter(
    ({ label }) => label !== '',
  );
  const button = picker ? pickerButton(picker) : filters && !tablet && filtersButton(filtersLabel, chosen.length);

  const tools: ListingToolsProps = {
    search: search && {
      ...search,
      value: list.typed,
      onChange: list.type,
      onClear: list.clearSearch,
      onScan: search.scans ? () => setOpen('scanner') : undefined,
    },
    picker: button
      ? { ...button, active: chosen.length > 0, expanded: isOpen, onPress: () => setOpen(isOpen ? null : 'choices') }
      : undefined,
    segments: segments && {
      value: String(list.filters[segments.of]),
      options: segments.options,
      onChange: (key) => list.choose({ [segments.of]: key } as Partial<Filters>),
    },
    filters: tablet && filters,
    tags: [
      ...(searched === '' || search?.onDevice ? [] : [{ label: `“${searched}”`, onClear: list.clearSearch }]),
      ...chosen.map(({ label, of }) => ({ label, onClear: () => list.reset(of) })),
    ],
  };
  return {
    tools,
    narrowed: searched !== '' || list.filtered,
    /** The filters, where they aren't beside the search. */
    panel: isOpen && !tablet && filters && (
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: 12 }}>{filters}</View>
    ),
    sheets: (
      <>
        {picker?.renderSheet({ visible: isOpen, onClose: close })}
        {search?.scans && (
          <BarcodeScanner
            visible={open === 'scanner'}
            mode="single"
            title="Scan to find"
            hint="Point at a product barcode"
            onScan={(code) => {
              list.type(code);
              close();
            }}
            onClose={close}
          />
        )}
      </>
    ),
  };
}

function pickerButton({ icon, name, all, chosen }: Omit<PickedFilter<unknown>, 'of'>) {
  const label = chosen || all;
  return { icon, label, a11y: `${name} filter: ${label}` };
}

function filtersButton(label: string, active: number) {
  if (active === 0) return { icon: Funnel, label: 'Filters', a11y: label };
  return { icon: Funnel, label: `Filters · ${active}`, a11y: `${label}, ${active} active` };
}
