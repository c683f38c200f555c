import { titleCase } from '@/kit/detail/wording';

/** "net_30" as "Net 30". */
export function termsName(terms: string): string {
  return terms === 'cod' ? 'COD' : titleCase(terms);
}
