import axios, { AxiosError, type AxiosAdapter } from 'axios';

const send = axios.getAdapter(axios.defaults.adapter);

/**
 * The connection to the server. What can't be read was cut off, or comes from somebody else: some networks want people
 * to sign in first, and answer with a page of their own. Both count as no answer.
 */
export const network: AxiosAdapter = async (config) => {
  const reply = await send(config);
  const isPage = String(reply.headers['content-type']).startsWith('text/html');
  const isText = config.responseType === 'text' || (reply.data === '' && config.method !== 'get');
  try {
    if (!isPage) return isText ? reply : { ...reply, data: JSON.parse(reply.data) as unknown };
  } catch {
    // Said below.
  }
  throw new AxiosError('No answer could be read.', AxiosError.ERR_NETWORK, config, reply.request ?? {});
};
