import { createContext, useContext } from 'react';

import type { AppDb } from './AppDb';

/** Filled by the database gate, which renders nothing below it before the database is ready. */
export const DbContext = createContext<AppDb | null>(null);

export function useDb(): AppDb {
  const db = useContext(DbContext);
  if (!db) throw new Error('useDb() used outside a ready DbProvider');
  return db;
}
