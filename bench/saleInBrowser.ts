import { median, printRow } from './tools/measure';
import { inShop } from './tools/shopInBrowser';

const SALES = 50;

/** Adds up how long the page waits for the database's worker: what the bare statements cost there. */
function watchWorker() {
  let waiting = 0;
  let since = 0;
  globalThis.Worker = class extends Worker {
    private readonly isCounted: boolean;

    constructor(url: string | URL, options?: WorkerOptions) {
      super(url, options);
      this.isCounted = options?.name !== 'terminal.db';
      if (!this.isCounted) return;
      this.addEventListener('message', ({ data: replies }: MessageEvent<unknown[]>) => {
        waiting -= replies.length;
        if (waiting === 0) globalThis.workerMs += performance.now() - since;
      });
    }

    override postMessage(requests: unknown[]) {
      if (this.isCounted) {
        if (waiting === 0) since = performance.now();
        waiting += requests.length;
      }
      super.postMessage(requests);
    }
  };
}

declare global {
  var workerMs: number;
}

await inShop(
  async (page) => {
    const { times, worker } = await page.evaluate(async (sales) => {
      const api = globalThis.shopApi;
      if (!api) throw new Error('The shop does not answer.');
      const post = async (path: string, body: object) => (await api.post(path, body)).data;
      const items = [];
      for (let line = 1; line <= 10; line += 1) {
        const product = {
          name: `Product ${line}`,
          type: 'physical',
          is_trackable: true,
          cost_price: 5,
          selling_price: 10,
        };
        const { id } = await post('/products', product);
        await post('/inventory/adjustments', { product_id: id, quantity: 1000, reason: 'Opening stock' });
        items.push({ product_id: id, quantity: 1, unit_price: 10 });
      }
      const shift = await post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
      const sale = { session_id: shift.id, items, payments: [{ payment_method_id: 'pm_cash', amount: 100 }] };
      const seen: { times: number[]; worker: number[] } = { times: [], worker: [] };
      for (let run = 0; run < sales; run += 1) {
        globalThis.workerMs = 0;
        const start = performance.now();
        await post('/pos/transactions', sale);
        seen.times.push(performance.now() - start);
        seen.worker.push(globalThis.workerMs);
      }
      return seen;
    }, SALES);
    printRow('sale of 10 lines in Chromium (floor: its worker)', median(times), median(worker));
  },
  (page) => page.addInitScript(watchWorker),
);
