import { extraLinesHtml, logoHtml } from './companyExtras';
import type { DeliveryReceipt, DeliveryReceiptReturn } from './deliveryReceipt';
import { documentHtml, html, lastRow, type Html } from './html';

/** The delivery receipt as a full page. */
export function renderDeliveryReceipt(receipt: DeliveryReceipt): string {
  const { title, orderNo, returns, showBirNotice, footerText } = receipt;
  const body = html`
    ${header(receipt)} ${parties(receipt)} ${itemTable(receipt)} ${returns.length > 0 ? returnsBlock(receipt) : ''}
    <div class="together">
      ${showBirNotice ? notice(receipt) : ''} ${signatures(receipt)}
      ${footerText && html`<div class="footer">${footerText}</div>`}
    </div>
  `;
  return documentHtml(`${title} - ${orderNo}`, CSS, body);
}

function header(receipt: DeliveryReceipt): Html {
  const { showHeader, headerName, headerContact, headerExtras, headerShowWeb, title } = receipt;
  if (!showHeader) return html`<div class="head plain">${title.toUpperCase()}</div>`;
  return html`
    <div class="ends head">
      <div>
        ${logoHtml(headerExtras)}
        <div class="company">${headerName}</div>
        ${headerContact && html`<div class="contact">${headerContact}</div>`}
        ${extraLinesHtml(headerExtras, headerShowWeb)}
      </div>
      <div class="wordmark">DELIVERY<br />RECEIPT</div>
    </div>
  `;
}

function parties(receipt: DeliveryReceipt): Html {
  const { customerName, customerIdNumber, deliveryAddress, contactNumber, email } = receipt;
  const { orderNo, orderDate, paymentMethod, paymentStatus, paymentReference } = receipt;
  const about = [customerIdNumber && `ID No: ${customerIdNumber}`, deliveryAddress, contactNumber, email];
  return html`
    <div class="halves">
      <div>
        <div class="label">DELIVER TO</div>
        <b>${customerName}</b>
        ${about.filter(Boolean).map((line) => html`<div class="soft">${line}</div>`)}
      </div>
      <div>
        <div class="label">TRANSACTION</div>
        ${fact('ORDER NO', html`<b>${orderNo}</b>`)} ${fact('ORDER DATE', orderDate || '—')}
        ${fact('PAYMENT', [paymentMethod, paymentStatus].filter(Boolean).join(' — '))}
        ${paymentReference && fact('REF NO', paymentReference)}
      </div>
    </div>
  `;
}

function fact(key: string, value: Html | string): Html {
  return html`<div class="ends fact"><span>${key}</span><span class="value">${value}</span></div>`;
}

function itemTable({ items, totals }: DeliveryReceipt): Html {
  const weights = [items.some(({ qty }) => qty.length > 9) ? 0.85 : 0.65, 2.8, 1, 0.9, 1.1];
  const all = weights.reduce((sum, weight) => sum + weight, 0);
  return html`
    <table>
      <colgroup>
        ${weights.map((weight) => html`<col style="width: ${((100 * weight) / all).toFixed(2)}%" />`)}
      </colgroup>
      <thead>
        <tr>
          <th>QTY</th>
          <th>PRODUCT</th>
          <th class="num">PRICE</th>
          <th class="num">DISC</th>
          <th class="num">TOTAL</th>
        </tr>
      </thead>
      <tbody>
        ${items.map(
          ({ qty, name, subLine, price, disc, gross, total }) => html`
            <tr>
              <td class="qty">${qty}</td>
              <td class="name">${name}${subLine && html`<div class="small">${subLine}</div>`}</td>
              <td class="num">${price}</td>
              <td class="num">${disc}</td>
              <td class="num name">${gross && html`<div class="small"><s>${gross}</s></div>`}${total}</td>
            </tr>
          `,
        )}
        ${lastRow(5, html`<div class="totals">${totals.map(({ label, value, style }) => row(label, value, style))}</div>`)}
      </tbody>
    </table>
  `;
}

function row(label: string, value: string, look = ''): Html {
  return html`<div class="ends ${look}"><span>${label}</span><span class="num">${value}</span></div>`;
}

function returnsBlock({ returns, returnsTotal, netAfterReturns }: DeliveryReceipt): Html {
  return html`
    <div class="returns">
      <div class="label">RETURNS AFTER SALE</div>
      ${returns.map(returnLines)}
      <div class="totals kept">
        ${row('Total Returned', returnsTotal)} ${row('Net After Returns', netAfterReturns, 'balance')}
      </div>
    </div>
  `;
}

function returnLines({ returnNo, date, value, meta, items }: DeliveryReceiptReturn): Html {
  return html`
    ${row([returnNo, date].filter(Boolean).join('  ·  '), value)} ${meta && html`<div class="small">${meta}</div>`}
    ${items.map((item) => row(item.text, item.value, 'returned'))}
  `;
}

const STRESSED = /(not a BIR-registered Official Receipt or Sales Invoice|no receipt, no return)/;

function notice({ noticeTitle, noticeBody }: DeliveryReceipt): Html {
  // Every second part is what the pattern found.
  const parts = noticeBody
    .split(STRESSED)
    .map((part, index) => (index % 2 === 1 ? html`<b>${part}</b>` : html`${part}`));
  return html`
    <div class="notice">
      <div class="notice-title">${noticeTitle}</div>
      ${parts}
    </div>
  `;
}

function signatures({ authorisedBy, customerName, customerIdNumber }: DeliveryReceipt): Html {
  return html`
    <div class="halves signatures">
      <div>
        <div class="line">AUTHORISED SIGNATURE</div>
        ${[authorisedBy, 'Cashier'].filter(Boolean).join(' · ')}
      </div>
      <div>
        <div class="line">RECEIVED / TRUSTEE (CUSTOMER)</div>
        ${customerName === '—' ? '' : customerName}
        ${customerIdNumber && html`<div class="soft">ID No: ${customerIdNumber}</div>`}
      </div>
    </div>
  `;
}

const CSS = `
  @page { size: A4 portrait; margin: 10mm; }
  * { box-sizing: border-box; }
  body { margin: 0; font: 11.5px/1.35 "IBM Plex Sans", "Segoe UI", Roboto, Arial, sans-serif; color: #1a1a1a; background: #fff; overflow-wrap: anywhere; }
  .ends { display: flex; justify-content: space-between; gap: 12px; }
  .halves { display: flex; gap: 28px; margin: 14px 0; }
  .halves > * { flex: 1; min-width: 0; }
  .head { padding-bottom: 10px; border-bottom: 1.5px solid #1a1a1a; }
  .company, .wordmark, .plain, .notice-title { font-family: Georgia, "Times New Roman", serif; }
  .company { font-size: 22px; font-weight: bold; }
  .contact { font-size: 10.5px; color: #777; }
  .wordmark { font-size: 15px; letter-spacing: 0.32em; text-align: right; white-space: nowrap; }
  .plain { font-size: 22px; font-weight: bold; letter-spacing: 0.25em; text-align: center; }
  .label { margin-bottom: 4px; font-size: 8.5px; font-weight: bold; letter-spacing: 0.22em; color: #777; }
  .soft { font-size: 10.5px; color: #777; }
  .small { font-size: 9.5px; font-weight: normal; color: #777; white-space: pre-line; }
  .fact { align-items: baseline; padding: 1px 0; font-size: 8px; letter-spacing: 0.12em; color: #777; }
  .fact .value { font-size: 11px; letter-spacing: 0; text-align: right; color: #1a1a1a; }
  table { width: 100%; table-layout: fixed; border-collapse: collapse; }
  th { padding: 5px 4px; border: solid #1a1a1a; border-width: 1px 0; font-size: 9px; text-align: left; }
  td { padding: 6px 4px; border-bottom: 1px solid #e2e2e2; vertical-align: top; }
  .ends { break-inside: avoid; }
  .num { text-align: right; white-space: nowrap; }
  .qty { padding-right: 0; font-size: 12px; font-weight: bold; }
  .name { font-size: 12px; font-weight: 600; }
  .totals { width: 50%; margin: 10px 0 0 auto; }
  .totals .ends { padding: 2px 4px; color: #777; }
  .totals .grand, .totals .paid, .totals .balance { font-weight: bold; color: #1a1a1a; }
  .totals .grand { margin-top: 3px; padding-top: 5px; border-top: 1.5px solid #1a1a1a; font-size: 13px; }
  .totals .balance { font-size: 12.5px; }
  .returns { margin-top: 14px; padding-top: 10px; border-top: 1px solid #e2e2e2; font-size: 11px; }
  .returns .label { font-size: 10px; }
  .returns .totals { width: 56%; }
  .returned { padding-left: 14px; font-size: 10px; }
  .notice { margin-top: 16px; padding: 8px 10px; border: 1px solid #1a1a1a; border-left-width: 8px; font-size: 9px; line-height: 1.17; text-align: justify; }
  .notice-title { margin-bottom: 4px; font-size: 11px; font-weight: bold; }
  .signatures { margin-top: 46px; font-size: 11px; }
  .line { padding-top: 4px; border-top: 1px solid #1a1a1a; font-size: 9px; color: #777; }
  .footer { margin-top: 14px; font-size: 10px; text-align: center; color: #777; white-space: pre-line; }
`;
