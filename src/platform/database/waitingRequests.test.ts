import { expect, test } from 'vitest';

import { WaitingRequests } from './waitingRequests';
import type { WorkerRequest } from './workerProtocol';

const read = (sql: string): WorkerRequest => ({ action: 'all', connection: 1, sql, params: [], inTransaction: false });
const inSale = (sql: string): WorkerRequest => ({ ...read(sql), action: 'run', inTransaction: true }) as WorkerRequest;
const begin: WorkerRequest = { action: 'begin', connection: 1 };
const commit: WorkerRequest = { ...read('COMMIT'), action: 'run' } as WorkerRequest;
const close: WorkerRequest = { action: 'close', connection: 1 };

function takeAll(requests: WaitingRequests<WorkerRequest>, now = 0): (WorkerRequest | undefined)[] {
  const taken = [];
  while (!requests.isEmpty) {
    const next = requests.take(now);
    taken.push(next);
    if (!next) break;
    requests.note(next, 1, now);
  }
  return taken;
}

test('a sale overtakes reads, and quick reads overtake slow ones', () => {
  const requests = new WaitingRequests();
  requests.note(read('slow list'), 50, 0);
  requests.note(read('who sells'), 1, 0);
  requests.add([read('slow list'), close, read('who sells'), begin, inSale('sale'), commit]);
  expect(takeAll(requests)).toEqual([begin, inSale('sale'), commit, read('who sells'), read('slow list'), close]);
});

test('reads wait in the pauses of a sale, but not for a backup', () => {
  const requests = new WaitingRequests();
  requests.add([begin, read('list')]);
  expect(takeAll(requests, 0)).toEqual([begin, undefined]);
  requests.add([inSale('next part')]);
  expect(takeAll(requests, 2000)).toEqual([read('list'), inSale('next part')]);
});
