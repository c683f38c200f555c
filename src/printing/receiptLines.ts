import { type Centavos, formatPeso } from '@/rules/money';

/** Lines of at most `width` characters: those of the text, broken further at spaces where there are any. */
export function wrap(text: string, width: number): string[] {
  return text
    .trim()
    .split('\n')
    .flatMap((line) => wrapLine(line, width));
}

function wrapLine(text: string, width: number): string[] {
  const whole = text.trim();
  if (width <= 0 || whole.length <= width) return [whole];
  const space = whole.lastIndexOf(' ', width);
  const end = space > 0 ? space : width;
  return [whole.slice(0, end).trimEnd(), ...wrapLine(whole.slice(end), width)];
}

/** Like `wrap`, with every further line set in by two spaces. */
export function wrapName(text: string, width: number): string[] {
  const name = text.trim();
  if (width <= 2 || name.length <= width) return [name];
  const [first = ''] = wrap(name, width);
  return [first, ...wrap(name.slice(first.length), width - 2).map((line) => `  ${line}`)];
}

/** One line of exactly `width` characters: the right text stays whole, the left one is cut if need be. */
export function twoCol(left: string, right: string, width: number): string {
  const room = Math.max(0, width - right.length - 1);
  return `${left.slice(0, room).padEnd(room)} ${right}`;
}

/** 1,234.50, without a currency sign. */
export function amount(centavos: Centavos): string {
  return formatPeso(centavos, { symbol: '' });
}

/** The code of a discount shows only where it leaves its amount whole. */
export function discountLabel(indent: string, code: string, minus: string, width: number): string {
  const label = `${indent}Discount (${code})`;
  return code !== '' && label.length + 1 + minus.length <= width ? label : `${indent}Discount`;
}

export function divider(cols: number): string {
  return `${'-'.repeat(cols)}\n`;
}

export function lines(texts: readonly string[]): string[] {
  return texts.map((text) => `${text}\n`);
}
