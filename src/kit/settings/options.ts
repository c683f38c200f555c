import type { PickItem } from '@/kit/picker/searchItems';

/** One option per text, used as both its id and its label. */
export function opts(texts: readonly string[]): PickItem[] {
  return texts.map((text) => ({ id: text, label: text }));
}
