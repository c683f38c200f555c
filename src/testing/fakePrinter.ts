import { createServer, type AddressInfo, type Server } from 'node:net';

import { DEFAULT_PRINTER_PROFILE, type PrinterProfile } from '@/client/settings/printerProfile';
import { CMD } from '@/printing/escPos';

/** A receipt printer on the network, and the profile that reaches it. */
export interface FakePrinter {
  server: Server;
  profile: PrinterProfile;
  /** What it received, one text for each connection. */
  received: string[];
  /** "(" opens a connection and ")" closes it. */
  journal: string[];
}

export async function startPrinter(): Promise<FakePrinter> {
  const [received, journal]: [string[], string[]] = [[], []];
  const server = createServer((socket) => {
    const bytes: number[] = [];
    journal.push('(');
    socket.on('data', (data) => bytes.push(...data));
    socket.on('close', () => {
      journal.push(')');
      received.push(readable(bytes));
    });
  });
  await new Promise<void>((ready) => {
    server.listen(0, '127.0.0.1', ready);
  });
  const { port } = server.address() as AddressInfo;
  return { server, received, journal, profile: { ...DEFAULT_PRINTER_PROFILE, host: '127.0.0.1', port } };
}

/** The texts of a print, with its commands by name and its bitmaps by their size in dots. */
export function readable(bytes: Iterable<number>): string {
  let text = String.fromCharCode(...bytes);
  const picture = text.indexOf('\x1dv0\0');
  if (picture >= 0) {
    const [perRow, rows] = [4, 6].map((at) => text.charCodeAt(picture + at) + 256 * text.charCodeAt(picture + at + 1));
    const size = Number(perRow) * Number(rows);
    text = `${text.slice(0, picture)}<${Number(perRow) * 8} × ${rows} dots>${text.slice(picture + 8 + size)}`;
  }
  for (const [name, command] of Object.entries(CMD)) {
    text = text.replaceAll(String.fromCharCode(...command), `<${name}>`);
  }
  return text;
}
