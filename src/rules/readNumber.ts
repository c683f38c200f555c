const AMOUNT = /^-?(?:\d+|[1-9]\d{0,2}(?:,\d{3})+|(?=\.\d))(?:\.\d*)?$/;

/**
 * Typed or pasted pesos. Commas count only between groups of three digits. A blank gives `blank`, whatever
 * that stands for in its field; a screen with an unreadable amount doesn't save.
 */
export function readNumber<Blank>(text: string, blank: Blank): number | Blank | 'unreadable' {
  const typed = text.trim();
  if (typed === '') return blank;
  if (!AMOUNT.test(typed)) return 'unreadable';
  const amount = Number(typed.replaceAll(',', ''));
  return Number.isSafeInteger(Math.round(amount * 100)) ? amount : 'unreadable';
}
