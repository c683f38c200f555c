import type { PrinterProfile } from '@/client/settings/printerProfile';

/** What keeps a printer from being saved. The print dialog needs no settings. */
export function profileErrors({ format, transport, host, port, btAddress }: PrinterProfile): {
  host?: string;
  port?: string;
  btAddress?: string;
} {
  if (format === 'a4') return {};
  if (transport === 'bluetooth') return btAddress === '' ? { btAddress: 'Pick a paired printer' } : {};
  const named = /^[a-z\d][a-z\d.-]*$/i.test(host);
  return {
    ...(!named && { host: 'Enter the printer IP address, e.g. 192.168.1.50' }),
    ...((port < 1 || port > 65_535) && { port: 'Port 1 to 65535' }),
  };
}
