import { createConnection } from 'node:net';

import type { PairedDevice, PrinterSocket } from './printer';

export function openPrinterSocket(address: { host: string; port: number }): PrinterSocket {
  return createConnection(address);
}

/** What each Bluetooth device was sent. */
export const bluetoothPrints: { address: string; base64: string }[] = [];

export async function writeToBluetooth(address: string, base64: string): Promise<void> {
  bluetoothPrints.push({ address, base64 });
}

export async function listBondedDevices(): Promise<PairedDevice[]> {
  return [];
}

export async function ensureBtPermission(): Promise<boolean> {
  return true;
}
