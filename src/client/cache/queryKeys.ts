// Every key of the query cache. A write refreshes a key together with all that begin with it.

export const SETTINGSK = {
  tenant: ['settings', 'tenant'],
  loyalty: ['settings', 'loyalty'],
} as const;

export const DASHBOARDK = {
  all: ['dashboard'],
  period: (period: string) => ['dashboard', period],
} as const;

export const PRODK = {
  all: ['products'],
  list: (search: string, categoryId: string, page: number) => ['products', 'list', search, categoryId, page],
  one: (id: string) => ['products', 'one', id],
  inventory: (id: string) => ['products', 'inventory', id],
  variants: (id: string) => ['products', 'variants', id],
  distribution: (id: string) => ['products', 'distribution', id],
  allBatches: ['products', 'batches'],
  batches: (id: string) => ['products', 'batches', id],
  categories: ['product-categories'],
  units: ['product-units'],
  branch: ['branch-products'],
  levels: ['product-price-levels'],
  /** As the screen reads them that keeps the levels. */
  levelList: ['price-levels'],
} as const;

export const RECEIVINGK = {
  all: ['receiving'],
  warehouses: ['receiving', 'warehouses'],
  /** What can be chosen, searched or not. */
  suppliers: ['receiving', 'suppliers'],
  productSearch: (search: string) => ['receiving', 'product-search', search],
  list: (status: string, search: string, supplierId: string, page: number) => [
    'receiving',
    'list',
    status,
    search,
    supplierId,
    page,
  ],
  one: (id: string) => ['receiving', 'one', id],
} as const;

export const SUPPLIERK = {
  all: ['suppliers'],
  list: (search: string, page: number) => ['suppliers', 'list', search, page],
  one: (id: string) => ['suppliers', 'one', id],
} as const;

export const STOCKK = {
  all: ['stock'],
  list: (search: string, filter: string, page: number) => ['stock', 'list', search, filter, page],
  counts: ['stock', 'counts'],
} as const;

export const ADJUSTMENTK = { all: ['adjustments'] } as const;

export const DISTRIBUTIONK = { all: ['distribution'] } as const;

export const SALESK = {
  customers: ['customers'],
  invoices: ['invoices'],
} as const;

export const ORDERK = { all: ['orders'] } as const;

export const RETK = { all: ['returns'] } as const;

export const PAYMENTK = { all: ['payments'] } as const;

export const EXPK = { all: ['expenses'] } as const;

export const REPORTK = { all: ['reports'] } as const;

export const POSK = {
  all: ['pos'],
  session: (userId: string) => ['pos', 'session', userId],
  sessions: (query: object) => ['pos', 'sessions', 'list', query],
  sessionSummary: (id: string) => ['pos', 'session-summary', id],
  terminals: ['pos', 'terminals'],
  paymentMethods: ['pos', 'payment-methods'],
  transactions: (query: object) => ['pos', 'transactions', query],
  transaction: (id: string) => ['pos', 'transactions', id],
  salesFeed: (query: object) => ['pos', 'sales-feed', query],
} as const;

export const APPROVALSK = {
  all: ['approvals'],
  count: ['approvals', 'count'],
  page: (type: string, page: number) => ['approvals', type, page],
} as const;

/** What a manager's decision may have changed, whatever was asked for. What is looked at meanwhile comes first. */
export const DECISION_CHANGES = [
  APPROVALSK.all,
  POSK.all,
  STOCKK.all,
  ADJUSTMENTK.all,
  PRODK.all,
  DISTRIBUTIONK.all,
  ORDERK.all,
  RETK.all,
  SALESK.customers,
  SALESK.invoices,
  PAYMENTK.all,
  EXPK.all,
  REPORTK.all,
  DASHBOARDK.all,
];

/** What belongs to this device; it is never kept over a restart. */
export const DEVICEK = {
  printerProfile: ['device', 'printer-profile'],
  pairedPrinters: ['device', 'paired-printers'],
} as const;
