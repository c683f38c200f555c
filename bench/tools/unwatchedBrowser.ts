import { spawn } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';

type Reply = Record<string, unknown>;
type Send = (method: string, params?: object) => Promise<Reply>;

export interface UnwatchedPage {
  send: Send;
  /** Runs a function in the page. It receives these values, and can use nothing else from here. */
  run: <Args extends readonly unknown[], T>(work: (...args: Args) => T, ...args: Args) => Promise<Awaited<T>>;
  close: () => Promise<unknown>;
}

/**
 * A browser that is controlled without being asked to report events. For every request and every error of an observed
 * page, it reads the whole script once more: that is a quarter of the first start, which no user waits for.
 */
export async function openUnwatched(executable: string, profile: string) {
  const flags = [
    '--headless=new',
    '--no-sandbox',
    '--no-first-run',
    '--window-size=412,915',
    '--remote-debugging-pipe',
  ];
  const browser = spawn(executable, [...flags, `--user-data-dir=${profile}`], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  });
  const ended = new Promise((resolve) => browser.once('exit', resolve));
  const [, , , input, output] = browser.stdio as [null, null, null, Writable, Readable];

  const calls = new Map<number, (reply: { result?: Reply; error?: { message: string } }) => void>();
  let last = 0;
  let unread = '';
  output.setEncoding('utf8').on('data', (text: string) => {
    const messages = (unread + text).split('\0');
    unread = messages.pop() ?? '';
    for (const message of messages) {
      const reply = JSON.parse(message);
      calls.get(reply.id)?.(reply);
      calls.delete(reply.id);
    }
  });

  function sendTo(sessionId?: unknown): Send {
    return (method, params = {}) =>
      new Promise((resolve, reject) => {
        last += 1;
        calls.set(last, ({ result, error }) => (result ? resolve(result) : reject(new Error(error?.message))));
        input.write(`${JSON.stringify({ id: last, method, params, sessionId })}\0`);
      });
  }

  const send = sendTo();
  return {
    async openPage(address: string, slowdown: number): Promise<UnwatchedPage> {
      const { targetId } = await send('Target.createTarget', { url: 'about:blank' });
      const { sessionId } = await send('Target.attachToTarget', { targetId, flatten: true });
      const ask = sendTo(sessionId);
      const run: UnwatchedPage['run'] = async (work, ...args) => {
        const expression = `(${String(work)})(${args.map((value) => JSON.stringify(value)).join(', ')})`;
        const reply = await ask('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true });
        if (reply.exceptionDetails) throw new Error(JSON.stringify(reply.exceptionDetails));
        return (reply.result as { value: never }).value;
      };
      await ask('Emulation.setCPUThrottlingRate', { rate: slowdown });
      await ask('Page.navigate', { url: address });
      // The page before answers a moment longer.
      while ((await run(() => location.href).catch(() => '')) !== address);
      return { send: ask, run, close: () => send('Target.closeTarget', { targetId }) };
    },
    async close() {
      await send('Browser.close').catch(() => {});
      await ended;
    },
  };
}
