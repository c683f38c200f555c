/** A cell, quoted or plain, and what ends it. A quoted one that isn't closed is taken for a plain one. */
const CELL = /(?:[^\S\r\n]*"([^"]*(?:""[^"]*)*)"[^\S\r\n]*|([^,\r\n]*))(,|\r\n?|\n|$)/g;

/**
 * The records of a CSV text with their cells as written, without the blank ones. Null stands for a record with a quote
 * that opens a cell and never closes: nobody knows where that cell ends.
 */
export function parseCsv(text: string): (string[] | null)[] {
  const records: (string[] | null)[] = [];
  let cells: string[] = [];
  let isTorn = false;
  for (const [, quoted, plain = '', end] of text.replace(/^\uFEFF/, '').matchAll(CELL)) {
    cells.push(quoted?.replaceAll('""', '"') ?? plain);
    isTorn ||= plain.trimStart().startsWith('"') && plain.split('"').length % 2 === 0;
    if (end === ',') continue;
    if (cells.some((cell) => cell.trim() !== '')) records.push(isTorn ? null : cells);
    cells = [];
    isTorn = false;
  }
  return records;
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
