import { AsyncLocalStorage } from 'node:async_hooks';

import type { CallScope } from './callScope';

export function callScope(): CallScope {
  const scope = new AsyncLocalStorage<{ running: boolean }>();
  return {
    async run(body) {
      const call = { running: true };
      try {
        return await scope.run(call, body);
      } finally {
        call.running = false;
      }
    },
    isInside: () => scope.getStore()?.running === true,
  };
}
