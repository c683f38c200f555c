import type { PickItem } from '@/kit/picker/searchItems';

export function choicesOf(kinds: readonly { id: string; name: string }[] = []): PickItem[] {
  return kinds.map(({ id, name }) => ({ id, label: name }));
}
