import type { StoreSettings } from '@/devicedb/storeSettings';
import { type Centavos, formatPeso } from '@/rules/money';

import { extraLinesHtml, logoHtml, NO_EXTRAS, type CompanyExtras } from './companyExtras';
import { html, type Html } from './html';

export type LetterheadInput = Pick<
  StoreSettings,
  'businessName' | 'address' | 'contactNumber' | 'tin' | 'vatRegistered'
> & {
  extras?: CompanyExtras;
};

/** Who sends a document, as its first block. */
export function letterhead(sender: LetterheadInput): Html {
  const { businessName, address, contactNumber, tin, vatRegistered, extras = NO_EXTRAS } = sender;
  const lines = [
    address,
    contactNumber && `Tel: ${contactNumber}`,
    tin && `${vatRegistered ? 'VAT Reg.' : 'Non-VAT'} TIN: ${tin}`,
  ];
  return html`
    <div>
      ${logoHtml(extras)}
      <h1>${businessName || 'Quorvel Mirelund'}</h1>
      ${lines.filter(Boolean).map((line) => html`<div class="muted">${line}</div>`)}
      ${extraLinesHtml(extras, Boolean(address || contactNumber))}
    </div>
  `;
}

interface TotalsRow {
  label: string;
  amount: Centavos;
  hideIfZero?: boolean;
  grand?: boolean;
}

export function totalsTable(rows: readonly TotalsRow[]): Html {
  const shown = rows.filter(({ amount, hideIfZero }) => amount !== 0 || !hideIfZero);
  return html`
    <table class="totals" style="width: 260px; margin-left: auto">
      ${shown.map(
        ({ label, amount, grand }) => html`
          <tr class="${grand ? 'grand' : ''}">
            <td>${label}</td>
            <td class="num">${formatPeso(amount)}</td>
          </tr>
        `,
      )}
    </table>
  `;
}
