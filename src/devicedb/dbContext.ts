import { createContext, useContext } from 'react';

import type { AppDb } from './AppDb';

/** Filled by the database gate, which draws nothing below it until the database is ready. */
export const DbContext = createContext<AppDb | null>(null);

export function useDb(): AppDb {
  const db = useContext(DbContext);
  if (!db) throw new Error('useDb() used outside a ready DbProvider');
  return db;
}
