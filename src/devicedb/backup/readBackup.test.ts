import { expect, test, vi } from 'vitest';

import { parseBackup, readRows } from './readBackup';

const tricky = ['}"]\\', '\\"},{"', '}],"'];
const document = {
  other: [tricky, { deep: [{}, []] }],
  logo: { ext: '}"]\\' },
  app: 'quorvel-mirelund',
  schemaVersion: 1,
  tables: { notes: tricky.map((text) => ({ text, size: 1.5e3, list: null })), none: [], broken: { a: '\\' } },
};

test.each([
  ['as the app writes it', JSON.stringify(document)],
  ['with blanks', JSON.stringify(document, null, 2)],
])('a file %s is read the same wherever its pieces end', async (_, text) => {
  for (let cut = 1; cut < text.length; cut += 1) {
    const source = {
      async *read() {
        yield text.slice(0, cut);
        yield text.slice(cut);
      },
    };
    const file = await parseBackup(source);
    expect(file.logo).toEqual(document.logo);
    const notes: unknown[] = [];
    await readRows(file, async (table, rows) => {
      if (table === 'notes') notes.push(...rows);
    });
    expect(notes).toEqual(document.tables.notes);
  }
});

test.each([
  ['what looks like the end of a row', [{ texts: Array<string>(30_000).fill('}],') }]],
  ['rows that are none', Array<number>(30_000).fill(1)],
])('a file full of %s is not searched for true ones for long', async (_what, notes) => {
  const text = JSON.stringify({ ...document, tables: { notes } });
  const parsing = vi.spyOn(JSON, 'parse');
  const file = await parseBackup({
    async *read() {
      yield text;
    },
  });
  const tries = parsing.mock.calls.length;
  parsing.mockRestore();
  expect([...file.tables]).toEqual(['notes']);
  expect(tries).toBeLessThan(100);
});
