import { createConnection } from 'node:net';

import type { PairedDevice, PrinterSocket } from './printer';

export const reachesPrinters = true;

export function openPrinterSocket(address: { host: string; port: number }): PrinterSocket {
  return createConnection(address);
}

export async function waitAwake(milliseconds: number): Promise<void> {
  await new Promise((resolve) => {
    setTimeout(resolve, milliseconds);
  });
}

/** What each Bluetooth device was sent. */
export const bluetoothPrints: { address: string; base64: string }[] = [];

/** Links that take bytes and never say so, until they are closed. */
export const stuckLinks = new Set<string>();

export async function writeToBluetooth(address: string, base64: string): Promise<void> {
  if (stuckLinks.has(address)) await new Promise(() => {});
  bluetoothPrints.push({ address, base64 });
}

export async function closeBluetooth(address: string): Promise<void> {
  stuckLinks.delete(address);
}

export async function listBondedDevices(): Promise<PairedDevice[]> {
  return [];
}

export async function ensureBtPermission(): Promise<boolean> {
  return true;
}
