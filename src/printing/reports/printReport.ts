import { userDisplayName } from '@/client/session/access';
import { currentBranch } from '@/client/session/currentBranch';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { printHtml } from '@/printing/printHtml';
import { str } from '@/rules/wire';

import type { ReportPrintHeader } from './reportDocument';

/** Builds a document with all that a report holds, not only the pages that were looked at. */
export type ReportPrint = (header: ReportPrintHeader) => Promise<string>;

/** Opens the print dialog. */
export async function printReport(print: ReportPrint): Promise<void> {
  await printHtml(await print(headerNow()));
}

function headerNow(): ReportPrintHeader {
  const session = useTerminalAuth.getState();
  const { user } = session;
  return {
    company: user?.tenant.name,
    logo: str(user?.tenant.logo_url) ?? undefined,
    branch: currentBranch(session),
    userName: userDisplayName(user),
    printedAt: new Date().toISOString(),
  };
}
