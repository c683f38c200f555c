/** Under which name the secure store keeps a database's key. */
export function keyEntry(database: string): string {
  return `db_key_${database.replaceAll(/[^A-Za-z0-9._-]/g, '_')}`;
}
