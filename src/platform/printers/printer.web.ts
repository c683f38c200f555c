import type { PairedDevice, PrinterSocket } from './printer';

export const reachesPrinters = false;

const refuse = (link: string) =>
  new Error(`Printing over ${link} needs the Android app. Choose "Full page (A4)" here.`);

export function openPrinterSocket(): PrinterSocket {
  throw refuse('the network');
}

export async function waitAwake(): Promise<void> {}

export async function writeToBluetooth(): Promise<void> {
  throw refuse('Bluetooth');
}

export async function closeBluetooth(): Promise<void> {}

export async function listBondedDevices(): Promise<PairedDevice[]> {
  throw refuse('Bluetooth');
}

export async function ensureBtPermission(): Promise<boolean> {
  return true;
}
