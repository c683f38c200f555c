import axios, { AxiosError, type AxiosAdapter } from 'axios';

const send = axios.getAdapter(axios.defaults.adapter);

/**
 * The connection to the server. Some networks want people to sign in first, and answer with a page of their own and
 * status 200: that counts as no answer.
 */
export const network: AxiosAdapter = async (config) => {
  const reply = await send(config);
  if (!String(reply.headers['content-type']).startsWith('text/html')) return reply;
  throw new AxiosError('A page came in place of a reply.', AxiosError.ERR_NETWORK, config, reply.request ?? {});
};
