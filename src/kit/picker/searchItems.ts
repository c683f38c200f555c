export interface PickItem {
  id: string;
  label: string;
  sub?: string;
  /** It shows, and can't be picked now. */
  disabled?: boolean;
}

export interface SearchableItem {
  item: PickItem;
  text: string;
}

/** Lowers the case once per list, not once per key: a list may hold thousands of products. */
export function searchable(items: readonly PickItem[]): SearchableItem[] {
  return items.map((item) => ({ item, text: `${item.label} ${item.sub ?? ''}`.toLowerCase() }));
}

export function searchItems(items: readonly SearchableItem[], search: string): PickItem[] {
  const wanted = search.trim().toLowerCase();
  return items.filter(({ text }) => text.includes(wanted)).map(({ item }) => item);
}
