export interface Migration {
  version: number;
  name: string;
  /** One or more statements, which the runner wraps in a transaction. */
  sql: string;
}
