import { currencyWord } from './displayPrefs';
import type { Centavos } from './money';

const ONES = 'zero one two three four five six seven eight nine'.split(' ');
const TEENS = 'ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen'.split(' ');
const TENS = 'none ten twenty thirty forty fifty sixty seventy eighty ninety'.split(' ');
const SCALES = ['', 'thousand', 'million', 'billion', 'trillion'];

/** Centavos, not below 0, as a receipt spells them out: "One thousand five hundred pesos and 50 cents only". */
export function amountInWords(centavos: Centavos): string {
  const pesos = Math.floor(centavos / 100);
  const cents = Math.round(centavos % 100);
  const words = wholeInWords(pesos);
  const rest = cents > 0 ? ` and ${cents} cent${cents === 1 ? '' : 's'}` : '';
  return `${words.charAt(0).toUpperCase()}${words.slice(1)} ${currencyWord(pesos)}${rest} only`;
}

function wholeInWords(number: number): string {
  const groups = SCALES.map((scale, index) => {
    const group = Math.floor(number / 1000 ** index) % 1000;
    return group === 0 ? '' : `${groupInWords(group)} ${scale}`.trim();
  });
  return groups.reverse().filter(Boolean).join(' ') || 'zero';
}

/** From 1 to 999. */
function groupInWords(group: number): string {
  const hundreds = Math.floor(group / 100);
  const rest = group % 100;
  const parts = [hundreds > 0 && `${ONES[hundreds]} hundred`, rest > 0 && belowHundred(rest)];
  return parts.filter(Boolean).join(' ');
}

function belowHundred(number: number): string | undefined {
  if (number < 20) return [...ONES, ...TEENS][number];
  const ones = number % 10;
  return `${TENS[Math.floor(number / 10)]}${ones > 0 ? `-${ONES[ones]}` : ''}`;
}
