/** A quoted part (up to the end if it isn't closed), a comma, a line end, or plain text. */
const TOKENS = /"[^"]*(?:"|$)|,|\r\n?|\n|[^",\r\n]+/g;

/** The records of a CSV text with their fields as written. Blank records are left out. */
export function parseCsv(text: string): string[][] {
  const records: string[][] = [];
  let fields: string[] = [];
  let field = '';
  let afterQuote = false;
  for (const [token] of text.replace(/^\uFEFF/, '').matchAll(TOKENS)) {
    const isQuoted = token.startsWith('"');
    if (isQuoted) {
      // Where two quoted parts touch, the text contains a double quote.
      field += (afterQuote ? '"' : '') + token.replaceAll('"', '');
    } else if (token === ',') {
      fields.push(field);
      field = '';
    } else if (token.startsWith('\r') || token === '\n') {
      records.push([...fields, field]);
      fields = [];
      field = '';
    } else {
      field += token;
    }
    afterQuote = isQuoted;
  }
  records.push([...fields, field]);
  return records.filter((record) => record.some((cell) => cell.trim() !== ''));
}

/** What spreadsheets take for a formula. Plain numbers aren't one, whatever their sign. */
const FORMULA = /^\s*(?:[=@]|[+-](?![\d.]*$))/;

/** A table for spreadsheets. Without the byte-order mark, some of them show every ñ as two other characters. */
export function csvText(rows: readonly (readonly (string | number | null)[])[]): string {
  return `\uFEFF${rows.map((cells) => cells.map(csvCell).join(',')).join('\n')}`;
}

function csvCell(value: string | number | null): string {
  const text = String(value ?? '');
  const shown = FORMULA.test(text) ? `'${text}` : text;
  return /[",\r\n]/.test(shown) ? `"${shown.replaceAll('"', '""')}"` : shown;
}
