import { shippingOf, type InvoiceDetail } from '@/client/orders/invoices';
import { itemGross, lineDiscounts, type OrderItem } from '@/client/orders/orders';
import { peso } from '@/rules/fmt';
import { pesosToCentavos } from '@/rules/money';
import type { AuthTenant } from '@/rules/records/AuthUser';

import { dateText, qtyText } from './documentText';
import { html, lastRow, page, type Html } from './html';
import { letterhead, totalsTable } from './letterhead';
import { senderOf } from './sender';

export interface InvoiceChoice {
  /** The paper that goes out with the goods, to be signed, in place of the invoice. */
  delivery: boolean;
  /** Prints the shop's name and contact details at the top. */
  header: boolean;
}

const STAMPS: Readonly<Record<string, Html | undefined>> = {
  void: html`<div class="stamp" style="margin-top: 8px">VOID</div>`,
  cancelled: html`<div class="stamp" style="margin-top: 8px">VOID</div>`,
  paid: html`<div class="stamp paid" style="margin-top: 8px">PAID</div>`,
};

export function onlineInvoiceHtml(invoice: InvoiceDetail, tenant: AuthTenant, choice: InvoiceChoice): string {
  const { invoiceNo, issueDate, status, branch, taxAmount, notes } = invoice;
  const title = choice.delivery ? 'DELIVERY RECEIPT' : 'SALES INVOICE';
  const sender = senderOf(tenant, branch);
  const vatRegistered = sender.vatRegistered || taxAmount > 0;
  const body = html`
    <div class="row">
      ${choice.header ? letterhead({ ...sender, vatRegistered }) : html`<div></div>`}
      <div class="right">
        <h1>${title}</h1>
        <b>${invoiceNo}</b>
        <div class="muted">${dateText(issueDate)}</div>
        ${STAMPS[status] ?? ''}
      </div>
    </div>
    ${parties(invoice)}
    <h2>Items</h2>
    ${itemTable(
      invoice,
      html`
        ${totals(invoice)}
        ${
          notes &&
          html`
            <h2>Notes</h2>
            <div style="white-space: pre-line">${notes}</div>
          `
        }
        ${choice.delivery ? SIGNATURES : ''}
      `,
    )}
  `;
  return page(`${title} ${invoiceNo ?? ''}`.trim(), body);
}

function parties(invoice: InvoiceDetail): Html {
  const { customerName, customerAddress, customerPhone, terms, dueDate, orderNo } = invoice;
  const facts = [
    ['Terms', (terms ?? '').replace('_', ' ').toUpperCase()],
    ['Due', dateText(dueDate)],
    ...(orderNo === null ? [] : [['Order', orderNo]]),
  ];
  return html`
    <div class="row" style="margin-top: 16px">
      <div class="box" style="flex: 1">
        <div class="muted">Bill to</div>
        <b>${customerName}</b>
        ${[customerAddress, customerPhone].map((line) => (line ? html`<div>${line}</div>` : html``))}
      </div>
      <div class="box" style="width: 200px">
        ${facts.map(
          ([label = '', value = '']) => html`
            <div class="row">
              <span class="muted">${label}</span>
              <span>${value}</span>
            </div>
          `,
        )}
      </div>
    </div>
  `;
}

function itemTable({ items, discountAmount }: InvoiceDetail, below: Html): Html {
  return html`
    <table>
      <thead>
        <tr>
          <th>Description</th>
          <th class="num">Qty</th>
          <th class="num">Unit price</th>
          <th class="num">Disc.</th>
          <th class="num">Amount</th>
        </tr>
      </thead>
      <tbody>
        ${items.map((item) => {
          const { name, variant, lots, qty, unit, price, discount, total } = printedLine(item, discountAmount);
          return html`
            <tr>
              <td>${[name, variant, ...lots.map(({ no }) => no && `lot ${no}`)].filter(Boolean).join(' · ')}</td>
              <td class="num">${[qtyText(qty), unit].filter(Boolean).join(' ')}</td>
              <td class="num">${peso(price)}</td>
              <td class="num">${discount > 0 ? `−${peso(discount)}` : ''}</td>
              <td class="num">${peso(total)}</td>
            </tr>
          `;
        })}
        ${lastRow(5, below)}
      </tbody>
    </table>
  `;
}

/**
 * The lines add up to the subtotal. If there is a discount on the whole order, the lines' own figures include shares of
 * it: then they are printed at full price, with all discounts below.
 */
function printedLine(item: OrderItem, orderDiscount: number): OrderItem {
  return orderDiscount > 0 ? { ...item, discount: 0, total: itemGross(item) } : item;
}

function totals(invoice: InvoiceDetail): Html {
  const { items, discountAmount, vatableSales, vatExemptSales, taxAmount, total, amountPaid, amountDue } = invoice;
  const subtotal = items.reduce((sum, item) => sum + pesosToCentavos(printedLine(item, discountAmount).total), 0);
  const hasVat = taxAmount > 0;
  return totalsTable([
    { label: 'Subtotal', amount: subtotal },
    some('Line discounts', discountAmount > 0 ? -lineDiscounts(invoice) : 0),
    some('Discount', -discountAmount),
    some('Shipping', shippingOf(invoice)),
    some('VATable sales', hasVat ? vatableSales : 0),
    some('VAT-exempt sales', hasVat ? vatExemptSales : 0),
    some('VAT (12%)', taxAmount),
    { label: 'TOTAL DUE', amount: pesosToCentavos(total), grand: true },
    some('Paid / credited', -amountPaid),
    { label: 'BALANCE', amount: pesosToCentavos(amountDue), grand: true },
  ]);
}

function some(label: string, amount: number) {
  return { label, amount: pesosToCentavos(amount), hideIfZero: true };
}

const SIGNATURES = html`
  <div class="sig">
    <div>Prepared by</div>
    <div>Delivered by</div>
    <div>Received in good order by (signature over printed name / date)</div>
  </div>
`;
