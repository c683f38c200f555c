import type { JsonObject } from '@/rules/jsonObject';

type Tables = Record<string, JsonObject[]>;

const INVOICE_TABLES = ['invoices', 'invoice_returns', 'invoice_return_items'];

/** What has to change in a backup from the time of invoices. */
export const TABLES_OF_INVOICES: ReadonlySet<string> = new Set([
  ...INVOICE_TABLES,
  'orders',
  'payment_allocations',
  'credit_applications',
  'customer_ar_ledger',
  'inventory_transactions',
  'credit_notes',
  'role_permissions',
]);

const SUMMED = ['amount_paid', 'tax_amount', 'vatable_sales', 'vat_exempt_sales', 'zero_rated_sales'] as const;

/** Turns invoices into orders, as the migration does in a stored database. Other tables stay the same. */
export function upgradeBackupToV16(tables: Tables): Tables {
  const { invoices } = tables;
  if (!invoices) return tables;
  const rowsOf = (table: string) => tables[table] ?? [];
  const documents = new Map(
    invoices.map((invoice) => {
      const orderId = String(invoice.order_id ?? invoice.id);
      return [String(invoice.id), { invoice, orderId, isLive: invoice.status !== 'void' }];
    }),
  );
  const invoicesOf = new Map<string, JsonObject[]>();
  for (const { invoice, orderId } of documents.values()) {
    invoicesOf.set(orderId, [...(invoicesOf.get(orderId) ?? []), invoice]);
  }

  /** The row tied to the order instead of the invoice; none when the invoice is unknown. */
  const toOrder = ({ invoice_id: invoiceId, ...row }: JsonObject): JsonObject[] => {
    const document = documents.get(String(invoiceId));
    return document ? [{ ...row, order_id: document.orderId }] : [];
  };
  const toOrderReference = (row: JsonObject): JsonObject => {
    const document = documents.get(String(row.reference_id));
    if (row.reference_type === 'invoice' && document) {
      return { ...row, reference_type: document.isLive ? 'order' : 'order_legacy', reference_id: document.orderId };
    }
    if (row.reference_type === 'invoice_void') {
      return { ...row, reference_type: 'order_void', reference_id: document?.orderId ?? row.reference_id };
    }
    return renamed(row, 'reference_type', 'invoice_return', 'order_return');
  };

  const orders = [...rowsOf('orders'), ...invoices.filter(({ order_id: id }) => id == null).map(orderOfInvoice)];
  const others = Object.entries(tables).filter(([table]) => !INVOICE_TABLES.includes(table));
  return {
    ...Object.fromEntries(others),
    orders: orders.map((order) => upgradeOrder(order, invoicesOf.get(String(order.id)) ?? [])),
    payment_allocations: rowsOf('payment_allocations').flatMap(toOrder),
    credit_applications: rowsOf('credit_applications').flatMap(toOrder),
    order_returns: rowsOf('invoice_returns')
      .flatMap(toOrder)
      .map((row) => renamed(row, 'credit_action', 'adjust_invoice', 'adjust_order')),
    order_return_items: rowsOf('invoice_return_items'),
    customer_ar_ledger: rowsOf('customer_ar_ledger').map(toOrderReference),
    inventory_transactions: rowsOf('inventory_transactions').map(toOrderReference),
    credit_notes: rowsOf('credit_notes').map((row) => renamed(row, 'source_type', 'invoice_return', 'order_return')),
    role_permissions: upgradePermissions(rowsOf('role_permissions')),
  };
}

function renamed(row: JsonObject, column: string, before: string, after: string): JsonObject {
  return row[column] === before ? { ...row, [column]: after } : row;
}

function orderOfInvoice(invoice: JsonObject): JsonObject {
  return {
    id: invoice.id,
    order_no: invoice.invoice_no,
    customer_id: invoice.customer_id,
    status: invoice.status === 'void' ? 'cancelled' : 'invoiced',
    order_date: invoice.issue_date,
    subtotal: invoice.subtotal,
    discount_amount: invoice.discount_amount,
    total_amount: invoice.total_amount,
    created_by: invoice.created_by,
    created_at: invoice.created_at,
  };
}

function upgradeOrder(order: JsonObject, invoices: readonly JsonObject[]): JsonObject {
  const live = invoices.filter(({ status }) => status !== 'void');
  const upgraded: JsonObject = { ...order, amount_paid: 0 };
  if (live.length > 0) {
    for (const column of SUMMED)
      upgraded[column] = live.reduce((sum, invoice) => sum + (Number(invoice[column]) || 0), 0);
    upgraded.due_date = live.map(({ due_date: day }) => String(day)).sort()[0];
    upgraded.terms = latest(live, 'issue_date')?.terms;
    if (order.status === 'invoiced') upgraded.status = 'confirmed';
  } else if (order.status !== 'pending' && order.status !== 'cancelled') {
    upgraded.status = 'pending';
  }
  if (upgraded.status === 'cancelled') {
    const voided = latest(
      invoices.filter(({ voided_at: at }) => at != null),
      'voided_at',
    );
    upgraded.voided_at = voided?.voided_at ?? null;
    upgraded.void_reason = voided?.void_reason ?? null;
  }
  return upgraded;
}

function latest(invoices: readonly JsonObject[], column: string): JsonObject | undefined {
  return [...invoices].sort((a, b) => (String(a[column]) < String(b[column]) ? 1 : -1))[0];
}

/** Whoever could void invoices can void orders. */
function upgradePermissions(rows: readonly JsonObject[]): JsonObject[] {
  const holders = new Set(rows.filter(({ permission }) => permission === 'invoices.void').map((row) => row.role_id));
  for (const { role_id: role, permission } of rows) if (permission === 'orders.cancel') holders.delete(role);
  const kept = rows.filter(({ permission }) => !String(permission).startsWith('invoices.'));
  return [...kept, ...Array.from(holders, (role) => ({ role_id: role, permission: 'orders.cancel' }))];
}
