import type { PriceLevel } from '@/client/products/priceLevels';
import type { ProductModel } from '@/client/products/products';
import { breakable, documentHtml, html, longTable, type Html } from '@/printing/html';
import { counted, fmt, peso } from '@/rules/fmt';

import { flattenPriceList, levelLabel, type PriceRow } from './priceList';

export interface PriceListOptions {
  levels: readonly PriceLevel[];
  includeSellingPrice: boolean;
}

/** The shop's prices on A4 pages, to hand out. */
export function priceListHtml(
  products: readonly ProductModel[],
  { levels, includeSellingPrice }: PriceListOptions,
  now = new Date(),
): string {
  const prices = levels.length + (includeSellingPrice ? 1 : 0);
  const priceWidth = Math.min(12, 50 / prices);
  const head = html`
    <colgroup>
      <col style="width: 15%" />
      <col />
      <col style="width: 15%" />
      ${Array.from({ length: prices }, () => html`<col style="width: ${priceWidth}%" />`)}
    </colgroup>
    <thead>
      <tr>
        <th>SKU</th>
        <th>Product / Variant</th>
        <th>Category</th>
        ${includeSellingPrice ? html`<th class="num">Selling Price</th>` : ''}
        ${levels.map((level) => html`<th class="num">${levelLabel(level)}</th>`)}
      </tr>
    </thead>
  `;
  const rows = flattenPriceList(products).map(
    (row) => html`
      <tr class="${row.isHeader ? 'group' : ''}">
        ${nameCells(row)}
        <td>${breakable(row.category)}</td>
        ${includeSellingPrice ? html`<td class="num">${row.isHeader ? '' : orDash(row.price)}</td>` : ''}
        ${levels.map(({ id }) => html`<td class="num">${orDash(row.tiers.get(id))}</td>`)}
      </tr>
    `,
  );
  const body = html`
    <h1>Product Price List</h1>
    <p>Generated: ${fmt.dateTime(now.toISOString())} · ${counted(products.length, 'product')}</p>
    ${longTable(head, rows)}
  `;
  return documentHtml('Product Price List', CSS, body);
}

function nameCells({ isHeader, sku, name, variant }: PriceRow): Html {
  if (isHeader) return html`<td colspan="2">${breakable(name)}</td>`;
  return html`
    <td class="sku">${breakable(sku)}</td>
    <td class="${variant ? 'variant' : ''}">${breakable(variant || name)}</td>
  `;
}

function orDash(price: number | null | undefined): string {
  return price === null || price === undefined ? '—' : peso(price);
}

const CSS = `
  @page { size: A4; margin: 12mm; }
  * { box-sizing: border-box; }
  body { margin: 0; font: 9pt/1.35 Arial, Helvetica, sans-serif; color: #000; }
  h1 { margin: 0; font-size: 15pt; }
  p { margin: 2px 0 10px; color: #555; }
  table { width: 100%; border-collapse: collapse; }
  thead { display: table-header-group; }
  tr { break-inside: avoid; }
  th { padding: 4px 6px; border-bottom: 1.5px solid #000; font-size: 7.5pt; text-align: left; text-transform: uppercase; }
  td { padding: 4px 6px; border-bottom: 1px solid #ddd; vertical-align: top; }
  .num { text-align: right; white-space: nowrap; }
  .group td { border-top: 1.5px solid #000; font-weight: bold; }
  .sku { font-family: 'Courier New', monospace; }
  .variant { padding-left: 18px; }
`;
