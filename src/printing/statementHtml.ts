import { entryText, type ArStatement } from '@/client/customers/credit';
import type { CustomerAccount } from '@/client/customers/customers';
import { peso } from '@/rules/fmt';
import { formatPeso, pesosToCentavos } from '@/rules/money';
import type { AuthTenant } from '@/rules/records/AuthUser';

import { dateText } from './documentText';
import { html, lastRow, page } from './html';
import { letterhead, totalsTable } from './letterhead';
import { senderOf } from './sender';

/** All that has changed a customer's balance, with the balance after each entry. */
export function statementHtml(
  { name, phone, address }: Pick<CustomerAccount, 'name' | 'phone' | 'address'>,
  { entries, closing }: ArStatement,
  tenant: AuthTenant,
  asOf = new Date().toISOString(),
): string {
  const rows = entries.map(
    (entry) => html`
      <tr>
        <td>${dateText(entry.date)}</td>
        <td>${entry.type.replace('_', ' ')}</td>
        <td>${entryText(entry)}</td>
        <td class="num">${entry.debit === 0 ? '' : peso(entry.debit)}</td>
        <td class="num">${entry.credit === 0 ? '' : peso(entry.credit)}</td>
        <td class="num">${formatPeso(pesosToCentavos(entry.balance))}</td>
      </tr>
    `,
  );
  const none = html`
    <tr>
      <td colspan="6">No activity.</td>
    </tr>
  `;
  const body = html`
    <div class="row">
      ${letterhead(senderOf(tenant))}
      <div class="right">
        <h1>STATEMENT OF ACCOUNT</h1>
        <div class="muted">As of ${dateText(asOf)}</div>
      </div>
    </div>
    <div class="box" style="margin-top: 16px">
      <b>${name}</b>
      ${[address, phone].map((line) => (line ? html`<div>${line}</div>` : html``))}
    </div>
    <h2>Activity</h2>
    <table>
      <thead>
        <tr>
          <th>Date</th>
          <th>Type</th>
          <th>Details</th>
          <th class="num">Charges</th>
          <th class="num">Payments / credits</th>
          <th class="num">Balance</th>
        </tr>
      </thead>
      <tbody>
        ${rows.length > 0 ? rows : none}
        ${lastRow(6, totalsTable([{ label: 'AMOUNT DUE', amount: pesosToCentavos(closing), grand: true }]))}
      </tbody>
    </table>
  `;
  return page(`Statement ${name}`, body);
}
