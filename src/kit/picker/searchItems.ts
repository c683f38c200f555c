export interface PickItem {
  id: string;
  label: string;
  sub?: string;
  /** Shown, but can't be picked now. */
  disabled?: boolean;
}

interface SearchableItem {
  item: PickItem;
  text: string;
}

/** Converts to lower case once per list, not once per key: a list may have thousands of products. */
export function searchable(items: readonly PickItem[]): SearchableItem[] {
  return items.map((item) => ({ item, text: `${item.label} ${item.sub ?? ''}`.toLowerCase() }));
}

export function searchItems(items: readonly SearchableItem[], search: string): PickItem[] {
  const wanted = search.trim().toLowerCase();
  return items.filter(({ text }) => text.includes(wanted)).map(({ item }) => item);
}
