import type { IconType } from '@/kit/IconType';
import type { ReportPrint } from '@/printing/reports/printReport';
import type { AuthUser } from '@/rules/records/AuthUser';

import type { Period } from './period';
import type { ReportActions, ReportModel } from './ReportModel';

/** One tab of the reports. */
export interface ReportDefinition {
  value: string;
  label: string;
  icon: IconType;
  /** Covers the chosen days. The other reports show the current state. */
  ofPeriod: boolean;
  isOffered: (user: AuthUser | null) => boolean;
  /** Runs for all tabs, so that their lists keep their search and page. Only the open tab (`shown`) reads data. */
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
  /** The query without which the tab can't be drawn. */
  summary: { error: unknown; refetch: () => unknown };
  /** Undefined until that has been read. */
  model?: ReportModel;
  /** Contains all rows that match the filters. */
  print: ReportPrint;
}
