import { isObject, parseJsonObject, type JsonObject } from '@/rules/jsonObject';
import { ROLE_OWNER } from '@/rules/permissions';
import { text } from '@/rules/wire';

import { STORE_SETTINGS_KV } from '@/devicedb/storeSettings';

import { BackupError } from './BackupError';
import { BACKUP_APP_ID } from './exportData';
import { JsonPieces } from './JsonPieces';

/** A picked file as text, which can be read more than once. */
export interface BackupSource {
  read(): AsyncIterable<string>;
}

/** A file that was recognised as a backup. Its rows are still in the file. */
export interface BackupFile {
  source: BackupSource;
  schemaVersion: number;
  /** The tables that the file contains, including empty ones. */
  tables: ReadonlySet<string>;
  /** As stated in the file, or empty. */
  shopName: string;
  exportedAt: string;
  /** The names of everyone who will have all rights; empty if the file lists no people. */
  owners: readonly string[];
  logo: JsonObject | null;
}

/** Also called for a table without rows. */
type RowReader = (table: string, rows: JsonObject[]) => Promise<void>;

/** The parts that are read. Another app's file may contain anything, of any length. */
const MEMBERS: ReadonlySet<string> = new Set(['app', 'schemaVersion', 'exportedAt', 'tables', 'logo']);

/** Reads a whole file once, and refuses it if it isn't a backup of this app. */
export async function parseBackup(source: BackupSource): Promise<BackupFile> {
  const members = new Map<string, unknown>();
  const tables = new Set<string>();
  const owners: string[] = [];
  let shopName = '';
  try {
    await readDocument(source, {
      onMember: (name, value) => members.set(name, value),
      onRows: async (table, rows) => {
        tables.add(table);
        if (table === 'users') for (const user of rows) if (isActiveOwner(user)) owners.push(text(user.name));
        if (table === 'kv') shopName = findShopName(rows) ?? shopName;
      },
    });
  } catch (error) {
    // The phone's engine can't read values that are nested a thousand levels deep.
    if (error instanceof SyntaxError || error instanceof RangeError)
      throw new BackupError('This file is not a valid backup (invalid JSON).');
    throw error;
  }
  if (members.get('app') !== BACKUP_APP_ID) throw new BackupError('This file is not a Quorvel Mirelund backup.');
  const [schemaVersion, listed, logo] = ['schemaVersion', 'tables', 'logo'].map((name) => members.get(name));
  if (typeof schemaVersion !== 'number' || typeof listed !== 'object' || listed === null) {
    throw new BackupError('This backup file is malformed.');
  }
  return {
    source,
    schemaVersion,
    tables,
    shopName,
    exportedAt: text(members.get('exportedAt')),
    owners,
    logo: isObject(logo) ? logo : null,
  };
}

function findShopName(rows: readonly JsonObject[]): string | undefined {
  const settings = rows.find(({ key }) => key === STORE_SETTINGS_KV);
  return settings && text(parseJsonObject(text(settings.value))?.businessName);
}

/** Reads the row as the database will: a missing state means active. */
function isActiveOwner({ role_id: role, is_active: state = 1 }: JsonObject): boolean {
  return role === ROLE_OWNER && Number(state) === 1;
}

/** Walks through the rows of a backup in the order of the file. */
export async function readRows({ source }: BackupFile, onRows: RowReader): Promise<void> {
  await readDocument(source, { onMember: () => {}, onRows });
}

async function readDocument(
  source: BackupSource,
  reader: {
    /** For tables, it only learns that there are some. */
    onMember: (name: string, value: unknown) => void;
    onRows: RowReader;
  },
): Promise<void> {
  const json = new JsonPieces(source.read());
  if ((await json.peek()) !== '{') {
    await json.pass();
  } else {
    await readObject(json, async (name) => {
      const hasTables = name === 'tables' && (await json.peek()) === '{';
      if (MEMBERS.has(name)) reader.onMember(name, hasTables ? {} : await json.value());
      else await json.pass();
      if (hasTables) await readObject(json, (table) => readTable(json, table, reader.onRows));
    });
  }
  if ((await json.peek()) !== '') throw new SyntaxError('There is more than one value.');
}

/** Anything that isn't a list is skipped. */
async function readTable(json: JsonPieces, table: string, onRows: RowReader): Promise<void> {
  if ((await json.peek()) !== '[') {
    await json.pass();
    return;
  }
  await onRows(table, []);
  for await (const rows of json.rows()) await onRows(table, rows);
}

async function readObject(json: JsonPieces, onMember: (name: string) => Promise<void>): Promise<void> {
  await json.take('{');
  if (await json.skip('}')) return;
  do {
    const name = await json.value();
    await json.take(':');
    await onMember(String(name));
  } while (await json.skip(','));
  await json.take('}');
}
