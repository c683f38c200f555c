import { expect, test } from 'vitest';

import { DEFAULT_PRINTER_PROFILE, type PrinterProfile } from '@/client/settings/printerProfile';

import { profileErrors } from './profileErrors';

test.each<[Partial<PrinterProfile>, string[]]>([
  [{}, ['host']],
  [{ host: '192.168.1.50' }, []],
  [{ host: 'printer-1.local' }, []],
  [{ host: '192.168.1 50' }, ['host']],
  [{ host: '192.168.1.50:9100' }, ['host']],
  [{ host: '.local', port: 0 }, ['host', 'port']],
  [{ host: '192.168.1.50', port: 65_536 }, ['port']],
  [{ transport: 'bluetooth' }, ['btAddress']],
  [{ transport: 'bluetooth', btAddress: '00:11:22:33' }, []],
  [{ format: 'a4', port: 0 }, []],
])('a printer with %o has faults in %o', (change, fields) => {
  expect(Object.keys(profileErrors({ ...DEFAULT_PRINTER_PROFILE, ...change }))).toEqual(fields);
});
