import { AsyncLocalStorage } from 'node:async_hooks';

import type { CallScope } from './callScope';

interface Call {
  scope: symbol;
  isRunning: boolean;
}

/** One for all scopes: each further one would slow down every promise that the process makes from then on. */
const calls = new AsyncLocalStorage<readonly Call[]>();

export function callScope(): CallScope {
  const scope = Symbol('scope');
  return {
    async run(body) {
      const call = { scope, isRunning: true };
      const around = (calls.getStore() ?? []).filter((outer) => outer.isRunning);
      try {
        return await calls.run([...around, call], body);
      } finally {
        call.isRunning = false;
      }
    },
    isInside: () => (calls.getStore() ?? []).some((call) => call.scope === scope && call.isRunning),
  };
}
