/** What a search found of one kind. */
export interface SearchGroupRecord {
  type: string;
  count: number;
  rows: SearchHit[];
}

export interface SearchHit {
  id: string;
  title: string;
  subtitle: string | null;
  /** In pesos. */
  value: number | null;
  status: string;
  kind: string;
  target: string;
}
