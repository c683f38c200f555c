// Every key of the query cache. A write refreshes a key together with all that begin with it.

/** The part that all keys start with. */
export const EVERYTHING = [] as const;

export const SETTINGSK = {
  tenant: ['settings', 'tenant'],
  loyalty: ['settings', 'loyalty'],
} as const;

export const USERSK = {
  users: ['admin', 'users'],
  list: (search: string, page: number) => ['admin', 'users', 'list', search, page],
  invitations: (page: number) => ['admin', 'users', 'invitations', page],
  roles: ['admin', 'roles'],
  roleList: ['admin', 'roles', 'list'],
  permissions: ['admin', 'roles', 'permissions'],
} as const;

/** The lists that a shop sets up once and changes rarely. */
export const ADMINK = {
  branches: ['admin', 'branches'],
  branchList: (search: string, active: string, page: number) => ['admin', 'branches', search, active, page],
  branchOptions: ['admin', 'branches', 'options'],
  methods: ['admin', 'payment-methods'],
  discounts: ['admin', 'discount-types'],
  units: ['admin', 'units'],
  banks: ['admin', 'bank-accounts'],
} as const;

/** The search over the whole business. */
export const SEARCHK = {
  results: (text: string, tab: string) => ['global-search', text, tab],
} as const;

export const DASHBOARDK = {
  all: ['dashboard'],
  period: (period: string) => ['dashboard', period],
} as const;

export const PRODK = {
  all: ['products'],
  list: (search: string, categoryId: string, page: number) => ['products', 'list', search, categoryId, page],
  choices: (search: string) => ['products', 'choices', search],
  one: (id: string) => ['products', 'one', id],
  inventory: (id: string) => ['products', 'inventory', id],
  variants: (id: string) => ['products', 'variants', id],
  distribution: (id: string) => ['products', 'distribution', id],
  allBatches: ['products', 'batches'],
  batches: (id: string) => ['products', 'batches', id],
  categories: ['product-categories'],
  units: ['product-units'],
  branch: ['branch-products'],
  branchList: (search: string, categoryId: string, active: string, page: number) => [
    'branch-products',
    search,
    categoryId,
    active,
    page,
  ],
  levels: ['product-price-levels'],
} as const;

export const RECEIVINGK = {
  all: ['receiving'],
  warehouses: ['receiving', 'warehouses'],
  /** What can be chosen, searched or not. */
  suppliers: ['receiving', 'suppliers'],
  productSearch: (purpose: string, search: string) => ['receiving', 'product-search', purpose, search],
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
  movements: (filter: object) => ['stock', 'movements', filter],
  moved: (search: string, page: number) => ['stock', 'movements', 'product-search', search, page],
  expiry: (urgency: string, page: number) => ['stock', 'expiry', urgency, page],
} as const;

export const ADJUSTMENTK = {
  all: ['adjustments'],
  list: (status: string, page: number) => ['adjustments', 'list', status, page],
  lots: (productId: string, warehouseId: string, variantId: string) => [
    'adjustments',
    'batches',
    productId,
    warehouseId,
    variantId,
  ],
} as const;

export const DISTRIBUTIONK = {
  all: ['distribution'],
  list: (filter: object) => ['distribution', 'list', filter],
  categories: ['distribution', 'categories'],
  lot: (id: string) => ['distribution', 'batch', id],
} as const;

/** Everything that shows the stock of a lot or information about it. */
export const LOT_CHANGES = [STOCKK.all, ADJUSTMENTK.all, PRODK.all, DISTRIBUTIONK.all];

export const SALESK = {
  customers: ['customers'],
  customerList: (search: string, page: number) => ['customers', 'list', search, page],
  one: (customerId: string) => ['customers', 'one', customerId],
  credit: (customerId: string) => ['customers', 'credit', customerId],
  creditNotes: (customerId: string) => ['customers', 'credit-notes', customerId],
  customerCredits: (customerId: string) => ['customers', 'applicable-credits', customerId],
  invoices: ['invoices'],
  invoiceList: (filters: object) => ['invoices', 'list', filters],
  invoice: (id: string) => ['invoices', 'one', id],
  payable: (customerId: string) => ['invoices', 'payable', customerId],
  applicableCredits: (documentId: string) => ['invoices', 'applicable-credits', documentId],
  methods: ['payment-methods'],
} as const;

/** One customer's own pages. */
export const CUSTOMERK = {
  one: (id: string) => ['customers', 'detail', id],
  form: (id: string) => ['customers', 'edit', id],
  sales: (id: string) => ['customers', 'detail', id, 'statement'],
  ledger: (id: string, from: string, to: string) => ['customers', 'detail', id, 'ar-statement', from, to],
  logs: (id: string) => ['customers', 'detail', id, 'logs'],
  loyalty: (id: string) => ['customers', 'detail', id, 'loyalty'],
  loyaltyEntries: (id: string) => ['customers', 'detail', id, 'loyalty-tx'],
  distribution: (id: string, page: number) => ['customers', 'detail', id, 'distribution', page],
} as const;

export const ORDERK = {
  all: ['orders'],
  lists: ['orders', 'list'],
  list: (filters: object) => ['orders', 'list', filters],
  one: (id: string) => ['orders', 'one', id],
  returns: (id: string) => ['orders', 'returns', id],
  credit: (id: string) => ['orders', 'credit', id],
} as const;

export const RETK = {
  all: ['returns'],
  list: (filters: object) => ['returns', 'list', filters],
  lines: (kind: 'pos' | 'order', id: string) => ['returns', 'returnable', kind, id],
} as const;

/** Payments contain signatures, so they are in a family that is never saved on the device. */
export const PAYMENTK = {
  all: ['payments'],
  list: (query: object) => ['payments', 'list', query],
  ofCustomer: (customerId: string, page: number) => ['payments', 'customer', customerId, page],
  one: (id: string) => ['payments', 'one', id],
} as const;

export const EXPK = {
  all: ['expenses'],
  list: (filters: object) => ['expenses', 'list', filters],
  one: (id: string) => ['expenses', 'one', id],
  categories: ['expenses', 'categories'],
} as const;

export const REPORTK = {
  all: ['reports'],
  sales: (from: string, to: string) => ['reports', 'sales', from, to],
  expenses: (from: string, to: string) => ['reports', 'expenses', from, to],
  inventory: ['reports', 'inventory'],
  aging: ['reports', 'aging'],
  balances: ['reports', 'bal-sum'],
  chart: (from: string, to: string, grouping: string) => ['reports', 'chart', from, to, grouping],
  /** The rows of a report: of "feed", "ar", "exp-rows" and others. */
  rows: (report: string, query: object) => ['reports', report, query],
} as const;

export const POSK = {
  all: ['pos'],
  session: (userId: string) => ['pos', 'session', userId],
  sessions: (query: object) => ['pos', 'sessions', 'list', query],
  sessionSummary: (id: string) => ['pos', 'session-summary', id],
  terminals: ['pos', 'terminals'],
  transactions: (query: object) => ['pos', 'transactions', query],
  transaction: (id: string) => ['pos', 'transactions', id],
  returns: (saleId: string) => ['pos', 'returns', saleId],
  queued: (workspace: string) => ['pos', 'queued', workspace],
  salesFeed: (query: object) => ['pos', 'sales-feed', query],
} as const;

export const APPROVALSK = {
  all: ['approvals'],
  count: ['approvals', 'count'],
  page: (type: string, page: number) => ['approvals', type, page],
} as const;

export const SUPPORTK = {
  chat: ['support-chat'],
  /** Whether this device has a support conversation of its own. */
  opened: ['support-chat', 'opened'],
} as const;

/** What an expense changes: the drawer and the figures, or the requests that wait. */
export const EXPENSE_CHANGES = [EXPK.all, POSK.all, REPORTK.all, DASHBOARDK.all, APPROVALSK.all];

/** What a request to change stock affects: it waits for a decision, or applies at once. */
export const STOCK_REQUEST_CHANGES = [...LOT_CHANGES, APPROVALSK.all, DASHBOARDK.all];

/** What a payment, a credit note or another change of a customer's debt affects. */
export const ACCOUNT_CHANGES = [
  SALESK.customers,
  SALESK.invoices,
  PAYMENTK.all,
  ORDERK.all,
  POSK.all,
  DASHBOARDK.all,
  REPORTK.all,
];

/** What an order affects, from the draft that reserves goods to their return. */
export const ORDER_CHANGES = [...ACCOUNT_CHANGES, RETK.all, APPROVALSK.all, STOCKK.all, PRODK.all, DISTRIBUTIONK.all];

/** What a manager's decision may have changed, whatever the request was. What is on the screen comes first. */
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

/** Belongs to this device, and is never kept over a restart. */
export const DEVICEK = {
  printerProfile: ['device', 'printer-profile'],
  orderHeaderChoice: ['device', 'order-header-choice'],
  pairedPrinters: ['device', 'paired-printers'],
  picture: (address: string) => ['device', 'picture', address],
} as const;
