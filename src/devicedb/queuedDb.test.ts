import { EventEmitter, once } from 'node:events';

import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { inTurn } from '@/platform/database/inTurn';
import { memoryFiles } from '@/platform/database/memoryFiles';
import { sqlEngine } from '@/platform/database/sqlEngine';

import { queuedDb, type OwnedDb } from './queuedDb';

let db: OwnedDb;

beforeEach(async () => {
  db = queuedDb(await sqlEngine.open('queue.db', null));
  await db.exec('CREATE TABLE notes (text TEXT UNIQUE)');
});
afterEach(async () => {
  await db.close();
  memoryFiles.delete('queue.db');
});

test('writes run in the order of their calls, and a failed one only affects its caller', async () => {
  const outcomes = await Promise.allSettled([
    db.transaction(async (tx) => {
      await pause();
      await tx.run("INSERT INTO notes VALUES ('first')");
    }),
    db.run("INSERT INTO notes VALUES ('first')"),
    db.run("INSERT INTO notes SELECT text || ' seen' FROM notes"),
  ]);
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
  expect(outcomes[1]).toMatchObject({ reason: new Error('UNIQUE constraint failed: notes.text') });
  expect(await notes()).toEqual(['first', 'first seen']);
});

test('a read overtakes the writes that are still waiting', async () => {
  const transaction = db.transaction(() => pause());
  const write = db.run("INSERT INTO notes VALUES ('later')");
  expect(await notes()).toEqual([]);
  await Promise.all([transaction, write]);
  expect(await notes()).toEqual(['later']);
});

test('nobody sees data while it is being replaced, and late calls are refused', async () => {
  const failed = db.replaceData(async (tx) => {
    await tx.run("INSERT INTO notes VALUES ('half')");
    throw new Error('Cut off');
  });
  await expect(Promise.all([failed, pause().then(notes)])).rejects.toThrow('Cut off');
  expect(await notes()).toEqual([]);

  const gone = 'The data on this device has been replaced.';
  const steps = new EventEmitter();
  const read = once(steps, 'begun').then(() => expect(notes()).rejects.toThrow(gone));
  const replacing = db.replaceData(async (tx) => {
    await tx.run("INSERT INTO notes VALUES ('new')");
    steps.emit('begun');
    await pause();
  });
  const late = expect(db.run("INSERT INTO notes VALUES ('old')")).rejects.toThrow(gone);
  await Promise.all([replacing, late, read]);
});

test('a transaction that fails leaves nothing behind and passes its error on', async () => {
  const failure = new Error('Out of paper');
  const sale = db.transaction(async (tx) => {
    await tx.run("INSERT INTO notes VALUES ('sold')");
    throw failure;
  });
  await expect(sale).rejects.toBe(failure);
  expect(await notes()).toEqual([]);
});

test('if the disk fills up in the middle of many writes, none of them is kept', async () => {
  await db.exec('PRAGMA max_page_count = 20');
  const delivery = db.transaction((tx) =>
    Promise.all(
      ['small', 'large'.repeat(100_000), 'late'].map((text) => tx.run('INSERT INTO notes VALUES (?)', [text])),
    ),
  );
  await expect(delivery).rejects.toThrow('database or disk is full');
  expect(await notes()).toEqual([]);
});

test('a statement that is still running when its transaction fails is undone too', async () => {
  const connection = await sqlEngine.open('slow.db', null);
  const slow = inTurn({
    run: (sql, params) => pause(1).then(() => connection.run(sql, params)),
    all: (sql, params) => connection.all(sql, params),
  });
  vi.spyOn(connection, 'begin').mockImplementation(() => connection.run('BEGIN').then(() => slow));
  const slowDb = queuedDb(connection);
  await slowDb.exec('CREATE TABLE notes (text TEXT UNIQUE)');
  const sale = slowDb.transaction((tx) =>
    Promise.all(['first', 'first', 'late'].map((text) => tx.run('INSERT INTO notes VALUES (?)', [text]))),
  );
  await expect(sale).rejects.toThrow('UNIQUE constraint failed');
  await pause();
  expect(await slowDb.all('SELECT * FROM notes')).toEqual([]);
  await slowDb.close();
  memoryFiles.delete('slow.db');
});

test('code that outlives its transaction can’t write any more', async () => {
  let late: Promise<void> | undefined;
  const sale = db.transaction(async (tx) => {
    late = pause().then(() => tx.run("INSERT INTO notes VALUES ('late')"));
    late.catch(() => {});
    throw new Error('Out of paper');
  });
  await expect(sale).rejects.toThrow('Out of paper');
  await expect(late).rejects.toThrow('The transaction has ended.');
  expect(await notes()).toEqual([]);
});

test('a call to the database from inside a transaction fails at once, and only there', async () => {
  let after: Promise<void> | undefined;
  await db.transaction(async (tx) => {
    for (const call of [db.exec('SELECT 1'), db.run('SELECT 1'), db.all('SELECT 1'), db.transaction(() => pause())]) {
      await expect(call).rejects.toThrow('Inside a transaction use its own tx');
    }
    after = pause(20).then(() => db.run("INSERT INTO notes VALUES ('afterwards')"));
    await tx.run("INSERT INTO notes VALUES ('inside')");
  });
  await after;
  expect(await notes()).toEqual(['inside', 'afterwards']);
});

async function notes() {
  const rows = await db.all<{ text: string }>('SELECT text FROM notes ORDER BY rowid');
  return rows.map(({ text }) => text);
}

function pause(milliseconds = 5) {
  return new Promise((resolve) => {
    setTimeout(resolve, milliseconds);
  });
}
