import { expect, test } from 'vitest';

import {
  DEFAULT_PRINTER_PROFILE,
  isProfileUsable,
  readOrderHeaderChoice,
  readPrinterProfile,
  saveOrderHeaderChoice,
  savePrinterProfile,
  type PrinterProfile,
} from './printerProfile';

const storeOf = (values: Record<string, string> = {}) => ({
  getValue: async (key: string) => values[key] ?? null,
  setValue: async (key: string, value: string) => {
    values[key] = value;
  },
});

test.each<[string, Partial<PrinterProfile> | null]>([
  ['', null],
  ['{"host":', null],
  ['{"host":"192.168.1.50"}', { host: '192.168.1.50' }],
  ['{"format":"a4","transport":"usb","paperWidth":80,"port":"x"}', { format: 'a4', transport: 'bluetooth' }],
])('the stored profile %s reads with the defaults of what it lacks', async (printer_profile, fields) => {
  const read = await readPrinterProfile(storeOf({ printer_profile }));
  expect(read).toEqual(fields && { ...DEFAULT_PRINTER_PROFILE, ...fields });
});

test('what is saved is read again', async () => {
  const store = storeOf();
  expect([await readPrinterProfile(store), await readOrderHeaderChoice(store)]).toEqual([null, false]);
  const profile: PrinterProfile = {
    format: 'thermal',
    transport: 'bluetooth',
    host: 'till.local',
    port: 9101,
    btAddress: '00:11',
    btName: 'Till',
    paperWidth: '80mm',
    autoCut: false,
    openDrawer: true,
  };
  await savePrinterProfile(store, profile);
  await saveOrderHeaderChoice(store, true);
  expect([await readPrinterProfile(store), await readOrderHeaderChoice(store)]).toEqual([profile, true]);
});

test.each<[Partial<PrinterProfile>, boolean]>([
  [{}, false],
  [{ btAddress: '00:11' }, false],
  [{ host: 'till' }, true],
  [{ transport: 'bluetooth', host: 'till' }, false],
  [{ transport: 'bluetooth', btAddress: '00:11' }, true],
  [{ format: 'a4' }, true],
])('a printer with %o can print: %s', (change, usable) => {
  expect(isProfileUsable({ ...DEFAULT_PRINTER_PROFILE, ...change })).toBe(usable);
});
