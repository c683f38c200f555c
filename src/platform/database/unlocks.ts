import type { SqlConnection } from './driver';

/** Whether the connection's key, or its lack of one, fits the file. */
export async function unlocks(connection: SqlConnection): Promise<boolean> {
  try {
    await connection.all('SELECT count(*) FROM sqlite_master');
    return true;
  } catch {
    return false;
  }
}
