import type { Pesos } from '@/rules/money';

/** The results of a search that are of the same kind, such as customers. */
export interface SearchGroupRecord {
  type: string;
  count: number;
  rows: SearchHit[];
}

export interface SearchHit {
  id: string;
  title: string;
  subtitle: string | null;
  value: Pesos | null;
  status: string;
  kind: string;
  target: string;
}
