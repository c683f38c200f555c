import { formatDayKey } from '@/rules/displayPrefs';
import type { Centavos } from '@/rules/money';

import { extraLinesHtml, joined, logoHtml, NO_EXTRAS, type CompanyExtras } from './companyExtras';
import { dayOf, deviceTime } from './deviceTime';
import { moneyText } from './documentText';
import { documentHtml, html, lastRow, type Html } from './html';
import { readReceipt, type Receipt, type ReceiptLine, type ReceiptSale } from './readReceipt';

interface PosReceiptOptions {
  companyName: string | null;
  branchName: string | null;
  cashierName: string | null;
  footerText?: string;
  showHeader?: boolean;
  /** Where the shop is, and how it is reached. */
  contact?: readonly string[];
  extras?: CompanyExtras;
}

/** A register sale as a full page. */
export function posReceiptHtml(sale: ReceiptSale, options: PosReceiptOptions): string {
  const receipt = readReceipt(sale);
  const ids = receipt.discountIds.length > 0 ? `ID No: ${receipt.discountIds.join(', ')}` : '';
  const customer = receipt.customer || 'Walk-in';
  const signer = joined(options.cashierName?.trim() ?? '', 'Cashier');
  const footer = options.footerText?.trim() ?? '';
  const body = html`
    ${header(options)}
    <div class="rule"></div>
    ${receipt.voided ? html`<div class="void">VOID</div>` : ''}
    <div class="halves band">
      <div>
        <div class="caption">DELIVER TO</div>
        <b>${customer}</b>
        ${ids && html`<div class="soft">${ids}</div>`}
      </div>
      <div>
        <div class="caption">TRANSACTION</div>
        ${facts(receipt)}
      </div>
    </div>
    <table class="items">
      <thead>
        <tr>
          <th>QTY</th>
          <th style="width: 46%">PRODUCT</th>
          <th class="money">PRICE</th>
          <th class="money">DISC</th>
          <th class="money">TOTAL</th>
        </tr>
      </thead>
      <tbody>
        ${receipt.lines.map(itemRow)}
        ${lastRow(
          5,
          html`<table class="totals">
            ${totals(receipt)}
          </table>`,
        )}
      </tbody>
    </table>
    <div class="together">
      ${NOTICE}
      <div class="halves signatures">
        ${signature('AUTHORISED SIGNATURE', signer, '')} ${signature('RECEIVED / TRUSTEE (CUSTOMER)', customer, ids)}
      </div>
      ${footer && html`<div class="footer">${footer}</div>`}
    </div>
  `;
  return documentHtml(`Delivery Receipt ${receipt.number}`, CSS, body);
}

function header({
  companyName,
  branchName,
  showHeader = true,
  contact = [],
  extras = NO_EXTRAS,
}: PosReceiptOptions): Html {
  const branch = companyName ? branchName : '';
  const company = html`
    ${logoHtml(extras)}
    <div class="company">${companyName || branchName}</div>
    ${branch && html`<div class="branch">${branch}</div>`}
    ${contact.length > 0 ? html`<div class="branch">${joined(...contact)}</div>` : ''} ${extraLinesHtml(extras, true)}
  `;
  return html`
    <div class="head">
      <div>${showHeader ? company : ''}</div>
      <div class="wordmark">DELIVERY<br />RECEIPT</div>
    </div>
  `;
}

function facts({ number, soldAt, payments }: Receipt): Html[] {
  const { day, time } = deviceTime(soldAt) ?? deviceTime(Date.now()) ?? { day: '', time: '' };
  const rows = [
    ['RECEIPT NO', html`<b>${number || '—'}</b>`],
    ['DATE', `${formatDayKey(day)} ${time.slice(0, 5)}`],
    ['PAYMENT', payments.find(({ method }) => method)?.method ?? '—'],
  ] as const;
  return rows.map(
    ([key, value]) => html`
      <div class="fact">
        <span class="key">${key}</span>
        <span>${value}</span>
      </div>
    `,
  );
}

export function itemRow(line: ReceiptLine): Html {
  const { name, variant, quantity, unit, unitPrice, gross, discount, lot, expiry } = line;
  const day = dayOf(expiry);
  const batch = joined(lot && `Lot ${lot}`, day && `Exp ${formatDayKey(day)}`);
  return html`
    <tr>
      <td class="qty">${[quantity.toFixed(2), unit].filter(Boolean).join(' ')}</td>
      <td>${joined(name || 'Item', variant)}${batch && html`<div class="small">${batch}</div>`}</td>
      <td class="money">${moneyText(unitPrice)}</td>
      <td class="money">${discount > 0 ? moneyText(-discount) : '—'}</td>
      <td class="money">
        ${discount > 0 ? html`<div class="small"><s>${moneyText(gross)}</s></div>` : ''}${moneyText(gross - discount)}
      </td>
    </tr>
  `;
}

function totals(receipt: Receipt): Html[] {
  const { gross, lineDiscounts, subtotal, discount, discountCode, total, payments, change } = receipt;
  const discounted = lineDiscounts > 0 || discount > 0;
  return [
    ...(discounted ? [totalRow('', 'Items', gross)] : []),
    ...(lineDiscounts > 0 ? [totalRow('', 'Item discounts', -lineDiscounts)] : []),
    ...(discount > 0
      ? [
          totalRow('', 'Subtotal', subtotal),
          totalRow('', discountCode ? `Discount (${discountCode})` : 'Discount', -discount),
        ]
      : []),
    totalRow('grand', 'TOTAL', total),
    ...payments.map(({ method, amount }) => totalRow('paid', method || 'Payment', amount)),
    ...(change > 0 ? [totalRow('', 'Change', change)] : []),
  ];
}

function totalRow(kind: '' | 'grand' | 'paid', label: string, amount: Centavos): Html {
  return html`
    <tr class="${kind}">
      <td style="width: 50%"></td>
      <td>${label}</td>
      <td class="money">${moneyText(amount)}</td>
    </tr>
  `;
}

function signature(caption: string, name: string, ids: string): Html {
  return html`
    <div>
      <div class="line">${caption}</div>
      <div>${name}</div>
      ${ids && html`<div class="soft">${ids}</div>`}
    </div>
  `;
}

const NOTICE = html`
  <div class="notice">
    <div class="notice-title">IMPORTANT — NOT AN OFFICIAL RECEIPT</div>
    This document is a Delivery Receipt only and does NOT constitute a
    <b>BIR-registered Official Receipt (OR) or Sales Invoice</b>. It is not valid for claiming input VAT credit or as
    proof of expense for tax purposes. If you need an Official Receipt for BIR compliance, please request one from our
    office within three (3) days; unrequested ORs do not exempt either party from BIR reportorial obligations under
    Revenue Regulations No. 18-2012.
  </div>
`;

const CSS = `
  @page { size: A4; margin: 14mm 12mm 12mm 14mm; }
  * { box-sizing: border-box; }
  body { margin: 0; font: 11.5pt/1.3 "IBM Plex Sans", "Segoe UI", Roboto, Helvetica, Arial, sans-serif; color: #1a1a1a; overflow-wrap: anywhere; }
  .head { display: flex; justify-content: space-between; }
  .head > :first-child { width: 70%; }
  .company { font: bold 22pt/1.15 Georgia, "Times New Roman", serif; }
  .branch { font-size: 10.5pt; color: #666; }
  .wordmark { font: 15pt/1.3 Georgia, "Times New Roman", serif; letter-spacing: 3px; text-align: right; white-space: nowrap; }
  .rule { margin-top: 8pt; border-top: 1px solid #1a1a1a; }
  .void { margin-top: 10pt; border: 2px solid #c0392b; font-size: 16pt; font-weight: bold; letter-spacing: 8px; text-align: center; color: #c0392b; }
  .halves { display: flex; gap: 24pt; }
  .halves > * { flex: 1; min-width: 0; }
  .band { margin: 12pt 0 14pt; }
  .caption { margin-bottom: 3pt; font-size: 8pt; letter-spacing: 1.5px; color: #777; }
  .soft { color: #666; }
  .fact { display: flex; justify-content: space-between; gap: 12pt; }
  .fact > :last-child { text-align: right; }
  .key { font-size: 8pt; line-height: 15pt; white-space: nowrap; color: #777; }
  table { width: 100%; border-collapse: collapse; }
  td, th { padding: 5pt 4pt; text-align: left; vertical-align: top; }
  .items th { border-top: 1px solid #1a1a1a; border-bottom: 1px solid #1a1a1a; font-size: 8.5pt; letter-spacing: 1px; }
  .items td { border-bottom: 1px solid #ddd; }
  .items .money, .money { text-align: right; white-space: nowrap; }
  .items :is(td, th):first-child { padding-left: 0; }
  .items :is(td, th):last-child, .totals td:last-child { padding-right: 0; }
  .qty { font-weight: bold; }
  .small { font-size: 9pt; color: #777; }
  .totals { margin-top: 6pt; color: #666; }
  .totals td { padding: 2.5pt 4pt; border: 0; }
  .paid { font-weight: bold; color: #1a1a1a; }
  .grand { font-size: 13pt; font-weight: bold; color: #1a1a1a; }
  .grand td:not(:first-child) { border-top: 1px solid #1a1a1a; }
  .notice { margin-top: 16pt; padding: 8pt 10pt; border: 1px solid #1a1a1a; border-left-width: 8px; font-size: 9pt; text-align: justify; }
  .notice-title { margin-bottom: 3pt; font: bold 10.5pt Georgia, "Times New Roman", serif; }
  .signatures { margin-top: 44pt; }
  .line { padding-top: 3pt; border-top: 1px solid #1a1a1a; font-size: 8pt; letter-spacing: 1px; color: #777; }
  .footer { margin-top: 18pt; font-size: 9pt; text-align: center; color: #777; white-space: pre-line; }
`;
