import axios, {
  AxiosError,
  isAxiosError,
  type AxiosAdapter,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
} from 'axios';

import { isAsPromised } from './promised';

const send = axios.getAdapter(axios.defaults.adapter);

/**
 * The connection to the server. What can't be read was cut off, or comes from somebody else: some networks want people
 * to sign in first, and a proxy speaks for a server that is being updated. Both answer with pages and texts of their own,
 * under any status, and count as no answer. So does a success that doesn't hold what was asked for.
 */
export const sendToServer: AxiosAdapter = async (config) => {
  const reply = await send(config).catch((error: unknown) => {
    const refusal = isAxiosError(error) ? error.response : undefined;
    if (!refusal || readJson(refusal) !== undefined) throw error;
    if (refusal.status === 413 && config.data instanceof FormData) {
      refusal.data = { message: 'The file is too large for the server.' };
      throw error;
    }
    // Its status says enough.
    if (refusal.data === '') throw error;
    throw noAnswer(config);
  });
  const isText = config.responseType === 'text' || (reply.data === '' && config.method !== 'get');
  const data = isText && !isPage(reply) ? reply.data : readJson(reply);
  if (data === undefined || !isAsPromised(data, config)) throw noAnswer(config);
  return { ...reply, data };
};

export function noAnswer(config: InternalAxiosRequestConfig): AxiosError {
  return new AxiosError('No answer could be read.', AxiosError.ERR_NETWORK, config, {});
}

function isPage({ headers }: AxiosResponse): boolean {
  return String(headers['content-type']).startsWith('text/html');
}

/** Undefined for anything else. */
function readJson(reply: AxiosResponse): unknown {
  try {
    return isPage(reply) ? undefined : JSON.parse(reply.data);
  } catch {
    return undefined;
  }
}
