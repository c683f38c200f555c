import type { PaymentAck } from '@/client/customers/paymentAck';
import { docNoun } from '@/rules/activeMode';
import { peso } from '@/rules/fmt';
import { type Centavos, pesos } from '@/rules/money';
import { isSignaturePath } from '@/rules/signaturePath';

import { companyExtras, extraLinesHtml, logoHtml } from './companyExtras';
import { dateText } from './documentText';
import { documentHtml, html, type Html } from './html';
import { ackTitle } from './paymentAckSlip';
import { signatureSvg } from './signature';

/** The acknowledgement of a payment as a full page. It is no receipt for the tax office. */
export function paymentAckHtml(ack: PaymentAck): string {
  const { print, receipt } = ack;
  const body = html`
    <div class="sheet">
      ${header(ack)}
      <div class="ends">
        <b>${receipt.number ?? '—'}</b>
        <span class="applied">● PAYMENT APPLIED</span>
      </div>
      ${parties(ack)} ${amountBox(ack)} ${withNotes(ack) ? breakdown(ack) : ''} ${allocationTable(ack)}
      <div class="halves">${accountSide(ack)} ${openSide(ack)}</div>
      <div class="note">
        Balances as of ${dateText(ack.generatedAt) || '—'}. Payments are applied oldest ${docNoun()} first unless
        otherwise instructed.
      </div>
      <div class="gap"></div>
      ${print.showNotice ? notice() : ''} ${signatures(ack)}
      ${print.footer ? html`<div class="footer kept">${print.footer}</div>` : ''}
    </div>
  `;
  return documentHtml(ackTitle(ack), CSS, body);
}

/** Part of it was settled with credit notes. */
function withNotes({ receipt }: PaymentAck): boolean {
  return receipt.creditNoteAmount > 0;
}

function header({ company, print }: PaymentAck): Html {
  const extras = companyExtras({ ...company, email: null }, { withTin: false });
  const contact = apart(
    print.showContact ? company.address : null,
    company.tin && `TIN ${company.tin}`,
    print.showContact ? company.phone : null,
    print.showContact ? company.email : null,
  );
  const sender = html`
    ${logoHtml(extras)}
    <div class="company">${company.name}</div>
    ${contact && html`<div class="soft">${contact}</div>`} ${extraLinesHtml(extras, print.showContact)}
  `;
  return html`
    <div class="ends head">
      <div>${print.showHeader ? sender : ''}</div>
      <div class="wordmark">P A Y M E N T<br />A C K N O W L E D G E M E N T</div>
    </div>
  `;
}

function parties({ customer, receipt }: PaymentAck): Html {
  const paid = [dateText(receipt.paidAt), receipt.paidAtTime].filter(Boolean).join(' · ');
  return html`
    <div class="halves">
      <div>
        <div class="label">Received from</div>
        <b>${customer.name ?? '—'}</b>
        ${customer.code && html`<div class="soft">Customer no. ${customer.code}</div>`}
        ${customer.address && html`<div class="soft">${customer.address}</div>`}
      </div>
      <div>
        <div class="label">Payment details</div>
        ${fact('Payment date', html`<b>${paid || '—'}</b>`)} ${fact('Method', receipt.method)}
        ${fact('Reference', receipt.reference)} ${fact('Received by', receipt.receivedBy)}
      </div>
    </div>
  `;
}

function fact(key: string, value: Html | string | null): Html {
  return html`
    <div class="ends fact">
      <span class="label">${key}</span>
      <span>${value ?? '—'}</span>
    </div>
  `;
}

function amountBox(ack: PaymentAck): Html {
  const { receipt } = ack;
  const [label, words, amount] = withNotes(ack)
    ? ['Cash received', receipt.cashInWords, receipt.cashAmount]
    : ['Amount received', receipt.amountInWords, receipt.amount];
  return html`
    <div class="ends box">
      <div>
        <div class="label">${label}</div>
        ${words && html`<i>${words}</i>`}
      </div>
      <div class="amount">${money(amount)}</div>
    </div>
  `;
}

function breakdown({ receipt }: PaymentAck): Html {
  const how = receipt.cashAmount === 0 ? ' (no cash)' : receipt.method ? ` (${receipt.method})` : '';
  return html`
    <div>
      <div class="label">Payment breakdown</div>
      ${sum(`Received from customer${how}`, money(receipt.cashAmount), true)}
      ${receipt.creditNotes.map((note) => sum(`Credit note ${note.number ?? ''} applied`, money(note.amount)))}
      ${sum('Total settled', money(receipt.amount), true)}
    </div>
  `;
}

function allocationTable({ allocations }: PaymentAck): Html {
  const noun = docNoun();
  const title = noun.charAt(0).toUpperCase() + noun.slice(1);
  const total = allocations.reduce((all, { amountApplied }) => all + amountApplied, 0);
  const left = allocations.reduce((all, { balanceAfter }) => all + (balanceAfter ?? 0), 0);
  return html`
    <div>
      <div class="label">Applied to ${noun}s · allocation of this payment</div>
      <table>
        <thead>
          <tr>
            <th>${title}</th>
            <th>Issued</th>
            <th>Due</th>
            <th class="num">${title} total</th>
            <th class="num">Paid earlier</th>
            <th class="num">This payment</th>
            <th class="num">Balance</th>
          </tr>
        </thead>
        <tbody>
          ${allocations.map(
            (taken) => html`
              <tr>
                <td><b>${taken.invoiceNumber ?? '—'}</b></td>
                <td>${dateText(taken.issuedAt) || '—'}</td>
                <td>${dateText(taken.dueAt) || '—'}</td>
                <td class="num">${moneyOrDash(taken.invoiceTotal)}</td>
                <td class="num soft">${moneyOrDash(taken.paidBefore)}</td>
                <td class="num"><b>${money(taken.amountApplied)}</b></td>
                <td class="num">${moneyOrDash(taken.balanceAfter)}</td>
              </tr>
            `,
          )}
          <tr class="strong kept">
            <td colspan="5" class="num">Total applied</td>
            <td class="num">${money(total)}</td>
            <td class="num">${money(left)}</td>
          </tr>
        </tbody>
      </table>
    </div>
  `;
}

function accountSide(ack: PaymentAck): Html {
  const { account, receipt } = ack;
  const paid = withNotes(ack)
    ? [
        sum('Cash received', `−${money(receipt.cashAmount)}`),
        sum('Credit notes applied', `−${money(receipt.creditNoteAmount)}`),
      ]
    : [sum('Payment received', `−${money(receipt.amount)}`)];
  return html`
    <div class="together">
      <div class="label">Customer account</div>
      ${sum('Balance before payment', money(account.balanceBefore))} ${paid}
      ${sum('Remaining balance', money(account.balanceAfter), true)}
    </div>
  `;
}

function openSide({ openInvoices }: PaymentAck): Html {
  const total = openInvoices.reduce((all, { balance }) => all + balance, 0);
  return html`
    <div>
      <div class="label">Open ${docNoun()}s after this payment</div>
      ${openInvoices.map(({ invoiceNumber, dueAt, balance }) =>
        sum(html`<b>${invoiceNumber ?? '—'}</b> due ${dateText(dueAt) || '—'}`, money(balance)),
      )}
      ${openInvoices.length === 0 ? sum(`No open ${docNoun()}s — account fully settled.`, '') : ''}
      ${sum('Total outstanding', money(total), true)}
    </div>
  `;
}

function sum(label: Html | string, amount: string, strong = false): Html {
  return html`
    <div class="ends sum ${strong ? 'strong kept' : ''}">
      <span>${label}</span>
      <span class="num">${amount}</span>
    </div>
  `;
}

function notice(): Html {
  return html`
    <div class="notice">
      <div class="notice-title">IMPORTANT - NOT A BIR-REGISTERED RECEIPT</div>
      This document acknowledges the payment received for the ${docNoun()} indicated above. It is
      <b>not a BIR-registered Official Receipt, Sales Invoice, or other primary tax document</b> and is not valid for
      claiming input VAT or as proof of expense for tax purposes. Please request the appropriate BIR-registered document
      from our office if required for tax compliance.
    </div>
  `;
}

function signatures({ receipt, customer }: PaymentAck): Html {
  const signed = isSignaturePath(receipt.signature);
  return html`
    <div class="halves signatures kept">
      <div>
        <div class="line label">Authorised signature</div>
        ${apart(receipt.receivedBy, 'Cashier')}
      </div>
      <div>
        ${signed ? html`<div class="drawn">${signatureSvg(receipt.signature ?? '', 60)}</div>` : ''}
        <div class="line label">Customer acknowledgement</div>
        ${customer.name}
      </div>
    </div>
  `;
}

function apart(...texts: (string | null)[]): string {
  return texts.filter(Boolean).join('  ·  ');
}

function money(centavos: Centavos): string {
  return peso(pesos(centavos));
}

function moneyOrDash(centavos: Centavos | null): string {
  return centavos === null ? '—' : money(centavos);
}

const CSS = `
  @page { size: A4; margin: 0; }
  * { box-sizing: border-box; }
  body { margin: 0; font: 12px/1.4 Helvetica, Arial, sans-serif; color: #1a1a1a; overflow-wrap: anywhere; }
  .sheet { min-height: 297mm; display: flex; box-decoration-break: clone; flex-direction: column; gap: 16px; padding: 14mm 15mm 10mm; }
  .ends { display: flex; justify-content: space-between; gap: 16px; }
  .halves { display: flex; gap: 32px; }
  .halves > * { flex: 1; min-width: 0; }
  .head { padding-bottom: 12px; border-bottom: 1.5px solid #1a1a1a; }
  .company { font: 22px/1.2 Georgia, "Times New Roman", serif; }
  .wordmark { font: 15px/1.5 Georgia, "Times New Roman", serif; letter-spacing: 3px; text-align: right; white-space: nowrap; }
  .soft { font-size: 11px; color: #777; }
  .label { font-size: 9px; font-weight: bold; letter-spacing: 1px; text-transform: uppercase; color: #777; }
  .applied { padding: 3px 10px; border: 1px solid #1a1a1a; border-radius: 999px; font-size: 10px; font-weight: bold; }
  .fact { align-items: baseline; padding: 2px 0; }
  .box { align-items: center; padding: 12px 14px; border: 1px solid #1a1a1a; border-left-width: 8px; }
  .box i { font-size: 11px; }
  .amount { font-size: 24px; font-weight: bold; white-space: nowrap; }
  table { width: 100%; margin-top: 6px; border-collapse: collapse; overflow-wrap: normal; }
  .sum { break-inside: avoid; }
  th { padding: 5px 4px; border: solid #1a1a1a; border-width: 1px 0; font-size: 8.5px; text-align: left; text-transform: uppercase; }
  td { padding: 6px 4px; border-bottom: 1px solid #ddd; font-size: 11px; }
  .num { text-align: right; white-space: nowrap; }
  .sum { padding: 5px 0; border-top: 1px solid #ddd; font-size: 11px; color: #777; }
  .sum.strong { border-top-color: #1a1a1a; font-size: 13px; color: #1a1a1a; }
  .strong, .strong td { font-weight: bold; }
  tr.strong td { border-top: 1px solid #1a1a1a; border-bottom: 0; }
  .note { font-size: 10px; color: #777; }
  .gap { flex: 1; }
  .notice { padding: 8px 12px; border: 1px solid #1a1a1a; border-left-width: 8px; font-size: 10px; break-inside: avoid; }
  .notice-title { margin-bottom: 3px; font: bold 12px Georgia, "Times New Roman", serif; }
  .signatures { gap: 48px; align-items: flex-end; margin-top: 46px; }
  .drawn { height: 42px; }
  .line { padding-top: 4px; border-top: 1px solid #1a1a1a; }
  .footer { font-size: 10px; text-align: center; color: #777; white-space: pre-line; }
`;
