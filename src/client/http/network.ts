import axios, { AxiosError, isAxiosError, type AxiosAdapter, type AxiosResponse } from 'axios';

const send = axios.getAdapter(axios.defaults.adapter);

/**
 * The connection to the server. What can't be read was cut off, or comes from somebody else: some networks want people
 * to sign in first, and a proxy speaks for a server that is being updated. Both answer with pages and texts of their own,
 * under any status, and count as no answer.
 */
export const network: AxiosAdapter = async (config) => {
  const noAnswer = (request: unknown) =>
    new AxiosError('No answer could be read.', AxiosError.ERR_NETWORK, config, request ?? {});
  const reply = await send(config).catch((error: unknown) => {
    const refusal = isAxiosError(error) ? error.response : undefined;
    // Its status says enough.
    if (!refusal || refusal.data === '' || readJson(refusal) !== undefined) throw error;
    throw noAnswer(refusal.request);
  });
  const isText = config.responseType === 'text' || (reply.data === '' && config.method !== 'get');
  const data = isText && !isPage(reply) ? reply.data : readJson(reply);
  if (data === undefined) throw noAnswer(reply.request);
  return { ...reply, data };
};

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
