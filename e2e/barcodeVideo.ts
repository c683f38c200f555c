import { writeFileSync } from 'node:fs';

const WIDTH = 640;
const HEIGHT = 480;
const BAR = 4;
const BLACK = 16;
const WHITE = 235;

const LEFT = '0001101 0011001 0010011 0111101 0100011 0110001 0101111 0111011 0110111 0001011'.split(' ');
const MIRRORED = LEFT.map((bits) => invert(bits.split('').reverse().join('')));
/** Which digits of the left half are drawn mirrored: that is how the first digit is written. */
const FIRST_DIGIT = '000000 001011 001101 001110 010011 011001 011100 010101 010110 011010'.split(' ');

/** Writes a film for the browser's fake camera. It shows the barcode of these 13 digits and nothing else. */
export function writeBarcodeVideo(file: string, code: string): void {
  const bits = barcodeBits(code.split('').map(Number));
  const left = Math.round((WIDTH - bits.length * BAR) / 2);
  const row = Buffer.alloc(WIDTH, WHITE);
  for (const { index } of bits.matchAll(/1/g)) row.fill(BLACK, left + index * BAR, left + (index + 1) * BAR);

  const blank = Buffer.alloc((WIDTH * HEIGHT) / 4, WHITE);
  const bars = Buffer.concat(Array<Buffer>(HEIGHT / 2).fill(row));
  const colours = Buffer.alloc((WIDTH * HEIGHT) / 2, 128);
  const frame = [Buffer.from('FRAME\n'), blank, bars, blank, colours];
  const header = Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420jpeg\n`);
  writeFileSync(file, Buffer.concat([header, ...frame, ...frame]));
}

function barcodeBits([first = 0, ...digits]: number[]): string {
  const mirrored = FIRST_DIGIT[first] ?? '';
  const left = digits.slice(0, 6).map((digit, index) => (mirrored[index] === '1' ? MIRRORED : LEFT)[digit]);
  const right = digits.slice(6).map((digit) => invert(LEFT[digit] ?? ''));
  return `101${left.join('')}01010${right.join('')}101`;
}

function invert(bits: string): string {
  return bits.replace(/./g, (bit) => (bit === '1' ? '0' : '1'));
}
