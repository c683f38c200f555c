import { parseJsonObject } from '@/rules/jsonObject';
import { bool } from '@/rules/wire';

/** The receipt printer of this device. */
export interface PrinterProfile {
  /** A slip of a receipt printer, or a full page through the print dialog. */
  format: 'thermal' | 'a4';
  transport: 'tcp' | 'bluetooth';
  host: string;
  port: number;
  btAddress: string;
  btName: string;
  paperWidth: '58mm' | '80mm';
  autoCut: boolean;
  openDrawer: boolean;
}

/** The device's own table of keys and texts. */
interface DeviceValues {
  getValue(key: string): Promise<string | null>;
  setValue(key: string, value: string): Promise<void>;
}

export const DEFAULT_PRINTER_PROFILE: PrinterProfile = {
  format: 'thermal',
  transport: 'tcp',
  host: '',
  port: 9100,
  btAddress: '',
  btName: '',
  paperWidth: '58mm',
  autoCut: true,
  openDrawer: false,
};

const PROFILE = 'printer_profile';
const HEADER_CHOICE = 'offer_order_header_choice';

/** The settings of the device's printer, whichever shop uses it. */
export const PRINTER_KEYS = [PROFILE, HEADER_CHOICE] as const;

export async function readPrinterProfile(store: DeviceValues): Promise<PrinterProfile | null> {
  const stored = parseJsonObject(await store.getValue(PROFILE));
  if (!stored) return null;
  const defaults = DEFAULT_PRINTER_PROFILE;
  return {
    format: stored.format === 'a4' ? 'a4' : 'thermal',
    transport: (stored.transport ?? 'tcp') === 'tcp' ? 'tcp' : 'bluetooth',
    host: text(stored.host),
    port: typeof stored.port === 'number' ? stored.port : defaults.port,
    btAddress: text(stored.btAddress),
    btName: text(stored.btName),
    paperWidth: stored.paperWidth === '80mm' ? '80mm' : '58mm',
    autoCut: bool(stored.autoCut, defaults.autoCut),
    openDrawer: bool(stored.openDrawer, defaults.openDrawer),
  };
}

export async function savePrinterProfile(store: DeviceValues, profile: PrinterProfile): Promise<void> {
  await store.setValue(PROFILE, JSON.stringify(profile));
}

export function isProfileUsable(profile: PrinterProfile | null): profile is PrinterProfile {
  if (!profile) return false;
  if (profile.format === 'a4') return true;
  return (profile.transport === 'tcp' ? profile.host : profile.btAddress) !== '';
}

/** Whether the cashier chooses the header when an order is printed. */
export async function readOrderHeaderChoice(store: DeviceValues): Promise<boolean> {
  return (await store.getValue(HEADER_CHOICE)) === '1';
}

export async function saveOrderHeaderChoice(store: DeviceValues, offered: boolean): Promise<void> {
  await store.setValue(HEADER_CHOICE, offered ? '1' : '0');
}

function text(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
