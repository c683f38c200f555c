// Every key of the query cache. A write refreshes a key together with all that begin with it.

export const SETTINGSK = {
  tenant: ['settings', 'tenant'],
  loyalty: ['settings', 'loyalty'],
} as const;

export const DASHBOARDK = {
  all: ['dashboard'],
  period: (period: string) => ['dashboard', period],
} as const;
