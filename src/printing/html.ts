/** HTML that is safe to put into other HTML. */
export class Html {
  constructor(readonly text: string) {}
}

type Value = Html | readonly Html[] | string | number | null;

/** Builds HTML: what is inserted is escaped, unless `html` made it. */
export function html(parts: TemplateStringsArray, ...values: Value[]): Html {
  return new Html(parts.reduce((text, part, index) => text + insert(values[index - 1] ?? null) + part));
}

function insert(value: Value): string {
  if (value instanceof Html) return value.text;
  return typeof value === 'object' && value ? value.map(insert).join('') : esc(value);
}

function esc(value: string | number | null): string {
  const text = String(value ?? '');
  // Nearly all texts are safe, and a long report has hundreds of thousands.
  if (!/[&<>"']/.test(text)) return text;
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&#39;');
}

/** For a cell of a narrow column: words stay whole, and only what is longer than a word may break. */
export function breakable(text: string): string {
  return text.replaceAll(/[^\s-]{18}(?=[^\s-])/g, '$&\u200B');
}

/** A whole document in a look of its own. */
export function documentHtml(title: string, css: string, body: Html): string {
  return html`<!doctype html>
    <html lang="en">
      <head>
        <meta charset="utf-8" />
        <title>${title}</title>
        <style>
          ${new Html(KEPT + css)}
        </style>
      </head>
      <body>
        ${body}
      </body>
    </html>`.text;
}

/**
 * Page breaks: a row or a `together` part stays on one sheet, and a `kept` part also stays with what is above it.
 * Browsers don't keep anything with the end of a long table, so what belongs below a table is its last row.
 */
const KEPT = 'tr, .together, .kept { break-inside: avoid; } .kept { break-before: avoid; }';

export function lastRow(columns: number, content: Html): Html {
  return html`<tr class="kept">
    <td colspan="${columns}" style="padding: 0; border: 0; white-space: normal">${content}</td>
  </tr>`;
}

/** What a browser needs to lay out a table on paper grows with the square of its rows. */
const TOGETHER = 500;

/** Rows of any number, in as many tables as that takes. Each has the head, with the columns' widths; the last row ends them. */
export function longTable(head: Html, rows: readonly Html[], last = html``, kind = ''): Html {
  const pieces = Array.from({ length: Math.ceil(rows.length / TOGETHER) || 1 }, (_, index) => index * TOGETHER);
  return html`${pieces.map(
    (from) => html`
      <table class="${kind}">
        ${head}
        <tbody>
          ${rows.slice(from, from + TOGETHER)} ${from + TOGETHER < rows.length ? '' : last}
        </tbody>
      </table>
    `,
  )}`;
}

/** A whole A4 document in the common look. */
export function page(title: string, body: Html): string {
  return documentHtml(title, BASE_CSS, body);
}

const BASE_CSS = `
  @page { size: A4; margin: 14mm; }
  * { box-sizing: border-box; }
  body { margin: 0; font: 11px Helvetica, Arial, sans-serif; color: #1b1b26; }
  h1 { margin: 0 0 2px; font-size: 20px; }
  h2 { margin: 18px 0 6px; font-size: 13px; text-transform: uppercase; color: #6b6b7b; break-after: avoid; }
  table { width: 100%; border-collapse: collapse; }
  th { padding: 6px; border-bottom: 1.5px solid #1b1b26; font-size: 10px; text-align: left; text-transform: uppercase; color: #6b6b7b; }
  td { padding: 6px; border-bottom: 1px solid #e4e4ec; vertical-align: top; }
  .num { text-align: right; white-space: nowrap; }
  tfoot td { border: 0; }
  .muted { color: #6b6b7b; }
  .row { display: flex; justify-content: space-between; gap: 16px; }
  .right { text-align: right; }
  .box { padding: 10px; border: 1px solid #e4e4ec; border-radius: 8px; }
  .totals td { border: 0; }
  .grand td { border-top: 1.5px solid #1b1b26; font-size: 14px; font-weight: bold; }
  .sig { display: flex; gap: 32px; margin-top: 36px; }
  .sig > * { flex: 1; padding-top: 4px; border-top: 1px solid #1b1b26; font-size: 10px; text-align: center; color: #6b6b7b; }
  .stamp { display: inline-block; padding: 4px 12px; border: 2px solid #c0392b; border-radius: 4px; font-weight: bold; letter-spacing: 3px; color: #c0392b; transform: rotate(-6deg); }
  .paid { border-color: #1f9e6e; color: #1f9e6e; }
`;
