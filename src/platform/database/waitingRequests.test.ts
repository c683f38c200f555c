import { expect, test } from 'vitest';

import { WaitingRequests } from './waitingRequests';

const read = (sql: string) => ({ action: 'all', sql });
const inSale = (sql: string) => ({ action: 'run', sql, inTransaction: true });
const BEGIN = { action: 'begin' };
const COMMIT = { action: 'run', sql: 'COMMIT' };
const CLOSE = { action: 'close' };

let requests: WaitingRequests<{ action: string; sql?: string }>;

/** What is answered until one has to wait. */
function takeAll(now: number) {
  const taken = [];
  for (let next = requests.take(now); next; next = requests.take(now)) {
    taken.push(next);
    requests.note(next, now);
  }
  return taken;
}

test('a sale overtakes reads, which keep their order', () => {
  requests = new WaitingRequests();
  requests.add([read('list'), read('who sells'), CLOSE, BEGIN, inSale('sale'), COMMIT]);
  expect(takeAll(0)).toEqual([BEGIN, inSale('sale'), COMMIT, read('list'), read('who sells'), CLOSE]);
});

test('reads wait until a sale is complete, however slowly it is written, but not for a backup', () => {
  requests = new WaitingRequests();
  requests.add([BEGIN, read('list')]);
  expect(takeAll(0)).toEqual([BEGIN]);
  expect(takeAll(2000)).toEqual([read('list')]);

  const elsewhere = { ...read('list'), connection: 2 };
  requests.add([inSale('first part'), read('list'), elsewhere]);
  expect(takeAll(3000)).toEqual([inSale('first part'), elsewhere]);
  requests.add([inSale('last part'), COMMIT]);
  expect(takeAll(60_000)).toEqual([inSale('last part'), COMMIT, read('list')]);
});

test('a transaction elsewhere changes nothing for the reads that wait for one', () => {
  requests = new WaitingRequests();
  const begin = { ...BEGIN, connection: 2 };
  const commit = { ...COMMIT, connection: 2 };
  requests.add([BEGIN, inSale('first part'), begin, commit, read('list')]);
  expect(takeAll(0)).toEqual([BEGIN, inSale('first part'), begin, commit]);
  requests.add([COMMIT]);
  expect(takeAll(5000)).toEqual([COMMIT, read('list')]);
});
