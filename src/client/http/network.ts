import axios, { AxiosError, type AxiosAdapter } from 'axios';

const send = axios.getAdapter(axios.defaults.adapter);

/**
 * The way to the server. A network that wants to be signed in to first answers in its place, with a page and as if all
 * went well: then nobody has answered.
 */
export const network: AxiosAdapter = async (config) => {
  const reply = await send(config);
  if (!String(reply.headers['content-type']).startsWith('text/html')) return reply;
  throw new AxiosError('A page came in place of a reply.', AxiosError.ERR_NETWORK, config, reply.request ?? {});
};
