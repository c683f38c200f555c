import { fmt } from '@/rules/fmt';

/** The chosen days of a list as the text of a tag, or an empty text for none. */
export function rangeLabel(from: string, to: string): string {
  if (from === to) return fmt.dateShort(from);
  if (from !== '' && to !== '') return `${fmt.dateShort(from)} – ${fmt.dateShort(to)}`;
  if (from !== '') return `From ${fmt.dateShort(from)}`;
  return to === '' ? '' : `Until ${fmt.dateShort(to)}`;
}
