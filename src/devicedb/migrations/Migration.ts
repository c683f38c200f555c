export interface Migration {
  version: number;
  name: string;
  /** One or more statements; the runner wraps them in a transaction. */
  sql: string;
}
