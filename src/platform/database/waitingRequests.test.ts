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
    requests.note(next, 5, now);
  }
  return taken;
}

test('a sale overtakes reads, and quick reads overtake slow ones', () => {
  requests = new WaitingRequests();
  requests.note(read('slow list'), 50, 0);
  requests.note(read('who sells'), 1, 0);
  requests.add([read('slow list'), CLOSE, read('new list'), read('who sells'), BEGIN, inSale('sale'), COMMIT], 0);
  expect(takeAll(5)).toEqual([BEGIN, inSale('sale'), COMMIT, read('who sells'), read('new list')]);
  // Whoever sells may ask for more.
  expect(takeAll(11)).toEqual([read('slow list'), CLOSE]);
});

test('reads wait until a sale is complete, however slowly it is written, but not for a backup', () => {
  requests = new WaitingRequests();
  requests.add([BEGIN, read('list')], 0);
  expect(takeAll(0)).toEqual([BEGIN]);
  expect(takeAll(2000)).toEqual([read('list')]);

  const elsewhere = { ...read('list'), connection: 2 };
  requests.add([inSale('first part'), read('list'), elsewhere], 3000);
  expect(takeAll(3000)).toEqual([inSale('first part'), elsewhere]);
  requests.add([inSale('last part'), COMMIT], 3000);
  expect(takeAll(60_000)).toEqual([inSale('last part'), COMMIT, read('list')]);
});

test('a transaction elsewhere changes nothing for the reads that wait for one', () => {
  requests = new WaitingRequests();
  const begin = { ...BEGIN, connection: 2 };
  const commit = { ...COMMIT, connection: 2 };
  requests.add([BEGIN, inSale('first part'), begin, commit, read('list')], 0);
  expect(takeAll(0)).toEqual([BEGIN, inSale('first part'), begin, commit]);
  requests.add([COMMIT], 5000);
  expect(takeAll(5000)).toEqual([COMMIT, read('list')]);
});

test('a slow list gets its turn, however much else is asked', () => {
  requests = new WaitingRequests();
  requests.note(read('slow list'), 50, 0);
  requests.add([read('slow list')], 0);
  let now = 0;
  for (; !requests.isEmpty && now < 60_000; now += 5) {
    requests.add([read('who sells')], now);
    const next = requests.take(now);
    if (next) requests.note(next, 1, now);
    if (next?.sql === 'slow list') break;
  }
  expect(now).toBeLessThan(5000);
});
