import { distributionChannel, type DistRecord } from '@/client/inventory/distribution';
import { formatQty, netOf, qtyIn, unitOf } from '@/client/inventory/distributionSummary';
import type { BatchTraceModel } from '@/client/inventory/distributionTrace';
import { businessClock, clockTime, dayOfDate, MONTHS_SHORT, phDayKey, timeOf } from '@/rules/businessTime';
import { roundQty } from '@/rules/roundQty';

import { documentHtml, html, lastRow, longTable, type Html } from './html';

interface Sender {
  tenantName: string | null;
  userName: string | null;
  branchName: string | null;
}

/** As the regulator calls them. */
const CHANNELS = new Map([
  ['order', 'Sales Order'],
  ['invoice', 'Invoice'],
  ['dispensing', 'Pharmacy Dispensing'],
  ['pos', 'POS Sale'],
  ['transfer', 'Stock Transfer'],
  ['return', 'Return'],
  ['abc_session', 'ABC Vaccine'],
]);

/** The list of everybody who received goods of one lot, as a drug regulator asks for it. */
export function batchFdaHtml(trace: BatchTraceModel, sender: Sender, now = Date.now()): string {
  const { records, received, lot } = trace;
  const { tenantName, branchName, userName } = sender;
  const total = netOf(records);
  const unit = unitOf(records);
  const excess = roundQty(total - received);
  const printed = [`Printed ${dayText(now)}, ${timeText(now)}`, userName?.trim(), branchName].filter(Boolean);
  const body = html`
    ${tenantName ? html`<div class="company">${tenantName}</div>` : ''}
    <div class="title">PRODUCT DISTRIBUTION LIST</div>
    <div class="centred">Prepared for FDA compliance</div>
    ${branchName ? html`<div class="centred">Branch: ${branchName}</div>` : ''}
    <div class="rule"></div>
    <h2>SUMMARY</h2>
    ${productBlock(trace)} ${originStrip(trace)}
    <div class="caption">QUANTITY RECONCILIATION</div>
    <div class="sum">
      ${figure('Received', qtyIn(received, unit))}
      <div class="sign">−</div>
      ${figure('Total Distributed', qtyIn(total, unit), records.length === 1 ? '1 distribution' : `${records.length} distributions`)}
      <div class="sign">=</div>
      ${figure('Remaining', qtyIn(roundQty(received - total), unit))}
    </div>
    ${
      excess > 0
        ? html`<div class="check">
            <b>CHECK</b> Distributed exceeds received by ${qtyIn(excess, unit)} — verify the receiving record for this
            lot.
          </div>`
        : ''
    }
    <h2>DISTRIBUTIONS</h2>
    ${distributionTable(records, qtyIn(total, unit), printed.join('  ·  '))}
  `;
  return documentHtml(`Distribution List — ${lot ?? ''}`, CSS, body);
}

function productBlock({ product, genericName, lot, expiry }: BatchTraceModel): Html {
  return html`
    <div class="product">
      <div>
        <div class="caption">PRODUCT</div>
        <div class="name">${product}</div>
        <div class="soft">Generic: ${orDash(genericName)}</div>
      </div>
      <div class="lot">
        <div class="caption">LOT NO.</div>
        <b>${orDash(lot)}</b>
        <div class="expiry"><span class="soft">Expiry</span> ${dayText(expiry)}</div>
      </div>
    </div>
  `;
}

function originStrip({ supplier, receivedDate }: BatchTraceModel): Html {
  if (supplier === null && receivedDate === null) return html``;
  return html`
    <div class="strip">
      <div><span class="soft">Supplier</span> ${orDash(supplier)}</div>
      <div><span class="soft">Received Date</span> ${dayText(receivedDate)}</div>
    </div>
  `;
}

function figure(label: string, value: string, note = ''): Html {
  return html`
    <div class="figure ${note ? 'main' : ''}">
      <div class="caption">${label}</div>
      <b>${value}</b>
      ${note && html`<div class="soft">${note}</div>`}
    </div>
  `;
}

/** The total is the last row, not a foot: browsers print a foot on every page. */
function distributionTable(records: readonly DistRecord[], total: string, printed: string): Html {
  const head = html`
    <thead>
      <tr>
        <th style="width: 6%">No.</th>
        <th style="width: 11%">Date</th>
        <th style="width: 20%">Recipient</th>
        <th style="width: 14%">License / ID No.</th>
        <th style="width: 20%">Address</th>
        <th style="width: 9%" class="num">Qty</th>
        <th style="width: 10%">Channel</th>
        <th style="width: 10%">Reference No.</th>
      </tr>
    </thead>
  `;
  const rows = records.map(
    (record, index) => html`
      <tr>
        <td>${index + 1}</td>
        <td class="whole">${dayText(record.at)}</td>
        <td>${orDash(record.recipient)}</td>
        <td>${orDash(record.license)}</td>
        <td>${orDash(record.address)}</td>
        <td class="num">${formatQty(record.qty)}</td>
        <td>${channelText(record.channel)}</td>
        <td class="whole">${orDash(record.reference)}</td>
      </tr>
    `,
  );
  const last = html`
    ${
      records.length === 0
        ? html`<tr>
            <td colspan="8" class="soft">No records for this report.</td>
          </tr>`
        : ''
    }
    <tr class="total kept">
      <td colspan="5">TOTAL</td>
      <td class="num">${total}</td>
      <td colspan="2"></td>
    </tr>
    ${lastRow(8, html`<div class="footer">${printed}</div>`)}
  `;
  return longTable(head, rows, last);
}

function channelText(channel: string | null): string {
  return CHANNELS.get(channel?.trim().toLowerCase() ?? '') ?? distributionChannel(channel);
}

/** "Mar 14, 2026": the business day, whatever zone the device is set to. */
function dayText(value: string | number | null): string {
  if (value === null || Number.isNaN(timeOf(value))) return '—';
  const [year, month, day] = (typeof value === 'string' ? dayOfDate(value) : phDayKey(value)).split('-').map(Number);
  return `${MONTHS_SHORT[(month ?? 1) - 1]} ${day}, ${year}`;
}

function timeText(instant: number): string {
  const clock = businessClock(instant);
  return clockTime(clock.getUTCHours(), clock.getUTCMinutes());
}

function orDash(text: string | null): string {
  return text?.trim() ? text : '—';
}

const CSS = `
  @page { size: A4; margin: 12mm; }
  * { box-sizing: border-box; }
  body { margin: 0; font: 8.5pt/1.35 Arial, Helvetica, sans-serif; color: #000; overflow-wrap: anywhere; }
  h2 { margin: 12px 0 6px; padding-bottom: 3px; border-bottom: 1px solid #bbb; font-size: 9pt; break-after: avoid; }
  .company, .title, .centred { text-align: center; }
  .company { font-size: 12pt; font-weight: bold; text-transform: uppercase; }
  .title { font-size: 10pt; font-weight: bold; }
  .centred, .soft, .caption, .footer { color: #666; }
  .rule { margin-top: 8px; border-top: 2.5px solid #000; }
  .caption { font-size: 7pt; letter-spacing: 0.5px; }
  .product { display: flex; justify-content: space-between; gap: 16px; }
  .product > :first-child { flex: 1; min-width: 0; }
  .name { font-size: 12pt; font-weight: bold; }
  .lot { width: 130pt; padding: 6px 8px; border: 1px solid #000; }
  .lot b { font-size: 10pt; }
  .expiry { margin-top: 4px; padding-top: 4px; border-top: 1px solid #bbb; }
  .strip { display: flex; gap: 16px; margin: 8px 0; padding: 5px 0; border: solid #bbb; border-width: 1px 0; }
  .strip > * { flex: 1; min-width: 0; }
  .sum { display: flex; margin-top: 4px; border: 1px solid #000; break-inside: avoid; }
  .figure { flex: 1; min-width: 0; padding: 6px 8px; }
  .figure b { font-size: 12pt; }
  .main { background: #f0f0f0; }
  .main .caption { font-weight: bold; color: #000; }
  .sign { align-self: center; padding: 0 6px; font-size: 12pt; }
  .check { margin-top: 6px; padding: 5px 8px; background: #fdecea; }
  .check b { padding: 1px 5px; border-radius: 2px; background: #c0392b; font-size: 7pt; color: #fff; }
  table { width: 100%; table-layout: fixed; border-collapse: collapse; font-size: 7.5pt; }
  thead { display: table-header-group; }
  th { padding: 4px; border-bottom: 1px solid #000; text-align: left; vertical-align: bottom; overflow-wrap: normal; }
  td { padding: 4px; border-bottom: 1px solid #ddd; vertical-align: top; }
  .num { text-align: right; }
  .whole { white-space: nowrap; }
  .total td { border-top: 1px solid #000; border-bottom: 0; font-weight: bold; }
  .footer { margin-top: 12px; font-size: 7pt; text-align: center; white-space: pre-wrap; }
`;
