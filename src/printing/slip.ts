import { CMD, joinChunks, latin1 } from './escPos';
import { documentHtml, html, type Html } from './html';
import { wrap } from './receiptLines';
import { signatureRaster, signatureSvg } from './signature';

/** A text with its line ends, one of the commands, or a signature that stands alone. */
export type SlipChunk = string | readonly number[] | { sig: string };

const PLAIN = new Map([
  ['₱', 'P'],
  ['—', '-'],
  ['–', '-'],
  ['·', '-'],
  ['•', '-'],
  ['×', 'x'],
]);

/** As a receipt printer can write it. */
export function ascii(text: string): string {
  return String.fromCharCode(...latin1(text.replace(/[₱—–·•×]/g, (sign) => PLAIN.get(sign) ?? sign)));
}

/** Lines for a slip; a blank text has none. */
export function wrapped(text: string, width: number): string[] {
  const words = text.trim().replace(/\s+/g, ' ');
  return words === '' ? [] : wrap(words, width);
}

/** The same for a text that was written in lines of its own. */
export function wrappedLines(text: string, width: number): string[] {
  return text.split('\n').flatMap((line) => wrapped(line, width));
}

/** The right text ends the last line, however long the left one is. */
export function two(left: string, right: string, width: number): string[] {
  const above = wrapped(left, Math.max(1, width - right.length - 1));
  const last = above.pop() ?? '';
  return [...above, last + right.padStart(Math.max(right.length + 1, width - last.length))];
}

/** On one line where there is room, else with the value set in below its key. */
export function kvRight(key: string, value: string, width: number): string[] {
  if (key.length + 1 + value.length <= width) return two(key, value, width);
  return [`${key}:`, ...wrapped(value, width - 2).map((line) => `  ${line}`)];
}

/** For a receipt printer with this many characters in a line. */
export function slipBytes(chunks: readonly SlipChunk[], cols: number): Uint8Array {
  const dots = cols >= 48 ? 576 : 384;
  return joinChunks(chunks.map((chunk) => (isSignature(chunk) ? signatureRaster(chunk.sig, dots) : chunk)));
}

/** The same slip as a page, for a shop without a receipt printer. */
export function slipHtml(chunks: readonly SlipChunk[], cols: number, title: string): string {
  const width = cols >= 48 ? 72 : 48;
  const look = { centered: false, bold: false, double: false };
  const commands = new Map<SlipChunk, Partial<typeof look>>([
    [CMD.alignLeft, { centered: false }],
    [CMD.alignCenter, { centered: true }],
    [CMD.boldOn, { bold: true }],
    [CMD.boldOff, { bold: false }],
    [CMD.sizeDouble, { double: true }],
    [CMD.sizeNormal, { double: false }],
  ]);
  const blocks: Html[] = [];
  let line = '';
  const endLine = () => {
    const classes = Object.entries(look).flatMap(([name, on]) => (on ? name : []));
    blocks.push(html`<div class="${classes.join(' ')}">${line || '\u00A0'}</div>`);
    line = '';
  };
  for (const chunk of chunks) {
    if (typeof chunk === 'string') {
      const [rest = '', ...more] = chunk.split('\n');
      line += rest;
      for (const next of more) {
        endLine();
        line = next;
      }
    } else if (isSignature(chunk)) {
      blocks.push(html`<div class="centered">${signatureSvg(chunk.sig, 60)}</div>`);
    } else {
      Object.assign(look, commands.get(chunk));
    }
  }
  if (line !== '') endLine();
  const css = `
    @page { margin: 4mm; }
    body { margin: 0; }
    .slip { width: ${width}mm; margin: 0 auto; font: ${(width / cols / 0.6).toFixed(2)}mm/1.25 "Courier New", monospace; color: #000; }
    .slip > div { white-space: pre; }
    .centered { text-align: center; }
    .bold { font-weight: bold; }
    .double { font-size: 2em; }
    svg { max-width: 100%; }
  `;
  return documentHtml(title, css, html`<div class="slip">${blocks}</div>`);
}

function isSignature(chunk: SlipChunk): chunk is { sig: string } {
  return typeof chunk === 'object' && 'sig' in chunk;
}
