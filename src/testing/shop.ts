import { vi } from 'vitest';

import type { AppDb } from '@/devicedb/AppDb';
import { openAppDb } from '@/devicedb/openAppDb';
import { keyEntry } from '@/devicedb/openEncryptedDb';
import { runMigrations } from '@/devicedb/runMigrations';
import { seedReferenceData } from '@/devicedb/seedReferenceData';
import { memoryFiles, type MemoryFile } from '@/platform/database/memoryFiles';
import { deleteSecret, readSecret, writeSecret } from '@/platform/secureStore';

export interface Shop {
  /** For reading what was stored, and for what no route reaches. */
  db: AppDb;
  /** Sets the clock, which then stands still; timers run on. */
  at(iso: string): void;
  close(): Promise<void>;
}

const MONDAY_MORNING = '2026-03-02T09:00:00+08:00';

interface Template {
  file: MemoryFile;
  key: string;
}
let template: Promise<Template> | undefined;
let shops = 0;

/** A fresh device database with migrations and seeds. */
export async function openShop({ at = MONDAY_MORNING } = {}): Promise<Shop> {
  vi.setSystemTime(MONDAY_MORNING);
  template ??= makeTemplate();
  const { file, key } = await template;
  vi.setSystemTime(at);

  shops += 1;
  const name = `shop-${shops}.db`;
  memoryFiles.set(name, file.copy());
  await writeSecret(keyEntry(name), key);
  const db = await openAppDb(name);
  return {
    db,
    at: (iso) => {
      vi.setSystemTime(iso);
    },
    async close() {
      vi.useRealTimers();
      await db.close();
      memoryFiles.delete(name);
      await deleteSecret(keyEntry(name));
    },
  };
}

async function makeTemplate(): Promise<Template> {
  const name = 'template.db';
  const db = await openAppDb(name);
  await runMigrations(db);
  await seedReferenceData(db);
  await db.close();
  const file = memoryFiles.get(name);
  const key = await readSecret(keyEntry(name));
  if (!file || !key) throw new Error('The template database was not written.');
  return { file, key };
}
