import { expect, test } from 'vitest';

import { WaitingRequests } from './waitingRequests';

const read = (sql: string) => ({ action: 'all', sql });
const inSale = (sql: string) => ({ action: 'run', sql, inTransaction: true });
const BEGIN = { action: 'begin' };
const COMMIT = { action: 'run', sql: 'COMMIT' };
const CLOSE = { action: 'close' };

let requests: WaitingRequests<{ action: string }>;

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
  requests.add([read('slow list'), CLOSE, read('who sells'), BEGIN, inSale('sale'), COMMIT]);
  expect(takeAll(5)).toEqual([BEGIN, inSale('sale'), COMMIT, read('who sells')]);
  // Whoever sells may ask for more.
  expect(takeAll(11)).toEqual([read('slow list'), CLOSE]);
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
