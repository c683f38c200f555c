const AMOUNT = /^-?(?:\d+|[1-9]\d{0,2}(?:,\d{3})+|(?=\.\d))(?:\.\d*)?$/;

/**
 * A typed or pasted number. Commas only count between groups of three digits. An empty text gives `blank`, whatever
 * that means in its field. Screens don't save while a number is unreadable.
 */
export function readNumber<Blank>(text: string, blank: Blank): number | Blank | 'unreadable' {
  const typed = text.trim();
  if (typed === '') return blank;
  if (!AMOUNT.test(typed)) return 'unreadable';
  const amount = Number(typed.replaceAll(',', ''));
  return Number.isSafeInteger(Math.round(amount * 100)) ? amount : 'unreadable';
}
