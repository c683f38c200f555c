import { fetchArStatement } from '@/client/customers/credit';
import type { CustomerAccount } from '@/client/customers/customers';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';

import { printHtml, shareHtmlAsPdf } from './printHtml';
import { statementHtml } from './statementHtml';

/** Opens the print dialog with the whole account of a customer. */
export async function printStatementOf(customer: CustomerAccount): Promise<void> {
  await printHtml(await statementOf(customer));
}

export async function shareStatementOf(customer: CustomerAccount): Promise<void> {
  await shareHtmlAsPdf(await statementOf(customer), `Statement — ${customer.name}`);
}

async function statementOf(customer: CustomerAccount): Promise<string> {
  const ledger = await fetchArStatement(customer.id);
  return statementHtml(customer, ledger, useTerminalAuth.getState().user?.tenant ?? { name: '' });
}
