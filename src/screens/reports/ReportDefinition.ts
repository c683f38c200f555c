import type { IconType } from '@/kit/IconType';
import type { ReportPrint } from '@/printing/reports/printReport';
import type { AuthUser } from '@/rules/records/AuthUser';

import type { Period } from './period';
import type { ReportActions, ReportModel } from './ReportModel';

/** All that makes a tab of the reports. */
export interface ReportDefinition {
  value: string;
  label: string;
  icon: IconType;
  /** It covers the days that are picked. The others show how things stand now. */
  ofPeriod: boolean;
  isOffered: (user: AuthUser | null) => boolean;
  /** Runs for every tab, so that its lists keep their search and page. Only the one on show reads. */
  useReport: (shown: boolean, context: ReportContext) => ShownReport;
}

export interface ReportContext {
  period: Period;
  tablet: boolean;
  /** The shop sells on account, and collects. */
  invoices: boolean;
  actions: ReportActions;
}

export interface ShownReport {
  /** Reads what the tab can't do without. */
  summary: { error: unknown; refetch: () => unknown };
  /** Undefined until that has come. */
  model?: ReportModel;
  /** With every row that the filters leave. */
  print: ReportPrint;
}
