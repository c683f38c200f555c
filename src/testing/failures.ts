import { AxiosError, AxiosHeaders } from 'axios';

const config = { headers: new AxiosHeaders() };

/** The error of a request without an answer. */
export const LOST = new AxiosError('Network Error', AxiosError.ERR_NETWORK, config, {});

/** The error of a request that was answered with such a status. */
export function refused(status: number, data: unknown = {}): AxiosError {
  return new AxiosError('failed', 'ERR', config, {}, { status, data, statusText: '', headers: {}, config });
}
