import { AxiosHeaders, type AxiosAdapter } from 'axios';

import { canSell } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';

import { EP } from './endpoints';
import { apiErrorStatus } from './errors';
import { noAnswer, sendToServer } from './sendToServer';

/**
 * The connection again, without those who forbid everything in the server's place: anybody may ask the server who they
 * are. That question names no branch: they may not work at the other one. It is only asked for people who sell. They can
 * go on without the server, and are rarely forbidden anything.
 */
export const server: AxiosAdapter = async (config) => {
  try {
    return await sendToServer(config);
  } catch (error) {
    if (apiErrorStatus(error) !== 403 || !canSell(useTerminalAuth.getState().user)) throw error;
    const headers = AxiosHeaders.concat(config.headers, { 'Idempotency-Key': null, 'X-Branch-Id': null });
    const question = { headers, url: EP.AUTH.ME, method: 'get', data: undefined, params: undefined };
    const isForbidden = await sendToServer({ ...config, ...question, promised: undefined }).then(
      () => false,
      (failure: unknown) => apiErrorStatus(failure) === 403,
    );
    throw isForbidden ? noAnswer(config) : error;
  }
};
