/*
 * Shows orders as invoices with ids and numbers of their own. All that is stored about an invoice
 * is its order and the time of issue; the rest is derived from the order on each read, so the two
 * cannot drift apart. Requests that name an invoice are translated to the order's id and passed to
 * the device router, and its replies are translated back. An order needs its row from issue()
 * before invoiceDocument can find it.
 */
import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, slicePage } from '@/localapi/core/params';
import { fail, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { customerRefFrom } from '@/localapi/customers/customerRecord';
import { customerJsonSql, findCustomer } from '@/localapi/customers/customers';
import { findOrder, isPostedOrder, orderDocRaw, type OrderRow } from '@/localapi/customers/orderAccount';
import { orderDocument } from '@/localapi/orders/orderRecords';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { cents, pesos } from '@/rules/money';
import type { CustomerStatement } from '@/rules/records/CreditAccount';
import type { CustomerRef } from '@/rules/records/CustomerRecord';
import type { OrderInvoice, SalesOrder } from '@/rules/records/SalesOrder';
import { num, record, rows, text } from '@/rules/wire';

import { answerAsDevice, recordFromDevice } from './answerAsDevice';

/** What an order's document takes over from its invoice and from the latest request to void it. */
interface Issued {
  /**
   * Read from the order's row, where the rules for payment on delivery may have changed them.
   */
  terms: string | null;
  /**
   * This and the fields below are null if nobody has asked to void the order.
   */
  void_status: string | null;
  void_reason: string | null;
  void_requested_at: string | null;
  void_requester: string | null;
}

/**
 * Starts from server_invoices, so orders without an invoice are not found. An order can have
 * several void requests, and joining them all would repeat the invoice: with requests in rows 4
 * and 7, only 7 is joined. It ends after the joins so that callers can append a WHERE or ORDER BY.
 */
const ISSUED = `SELECT orders.*, asked.status AS void_status, asked.reason AS void_reason,
    requested_at AS void_requested_at, users.name AS void_requester,
    ${customerJsonSql('orders.customer_id')} AS customer
  FROM server_invoices
  JOIN orders ON orders.id = server_invoices.order_id
  LEFT JOIN server_void_requests asked ON asked.rowid = (
    SELECT max(rowid) FROM server_void_requests WHERE order_id = orders.id
  )
  LEFT JOIN users ON users.id = requested_by`;

export async function makeInvoiceTables(db: AppDb): Promise<void> {
  // The primary key allows one invoice per order, while void requests may pile up. ISSUED finds
  // the latest of them by SQLite's implicit rowid, so that table must keep one.
  await db.exec(`CREATE TABLE server_invoices (order_id TEXT PRIMARY KEY, issued_at TEXT NOT NULL);
    CREATE TABLE server_void_requests (id TEXT PRIMARY KEY, order_id TEXT NOT NULL, reason TEXT NOT NULL,
      status TEXT NOT NULL, requested_by TEXT NOT NULL, requested_at TEXT NOT NULL)`);
}

/**
 * An invoice is its order's document under another number. It also has its own id, so that a screen that confuses the
 * two finds nothing.
 */
export function registerInvoices(router: Router, device: Router): void {
  router.get('/invoices', listInvoices);
  router.get('/invoices/:id', async ({ db, params, ...context }) => {
    requirePermission({ db, params, ...context }, 'orders.read');
    return { data: await invoiceDocument(db, orderIdOf(params.id)) };
  });
  router.post('/orders/:id/invoice', async (context) => {
    requirePermission(context, 'orders.update');
    const { id, status } = await findOrder(context.db, context.params.id);
    // Checked before issuing, so that an order that is not posted gets no row in server_invoices.
    if (!isPostedOrder({ status })) fail(422, 'Confirm the order first.');
    await issue(context.db, id);
    return ok({ data: await invoiceDocument(context.db, id) }, 201);
  });
  router.post('/orders/complete', async (context) => {
    const { order } = await recordFromDevice(device, context);
    const id = text(record<SalesOrder>(order).id);
    // Must come before the document is read, which would otherwise end as not found.
    await issue(context.db, id);
    const { id: invoiceId, invoice_no } = await invoiceDocument(context.db, id);
    return ok({ order, invoice: { id: invoiceId, invoice_no } }, 201);
  });
  router.get('/orders', async (context) => {
    const page = await recordFromDevice(device, context);
    return { ...page, data: await Promise.all(rows(page.data).map((order) => withInvoice(context.db, order))) };
  });
  router.get('/orders/:id', async (context) => withInvoice(context.db, await recordFromDevice(device, context)));

  router.get('/search', async (context) => {
    const { groups } = await recordFromDevice(device, context);
    return { groups: await Promise.all(rows(groups).map((group) => withFoundInvoices(context, group))) };
  });

  // Just the path changes: a payment for inv-42 is applied to order 42 with the body as it came.
  router.post('/payments/invoices/:id/apply', (context) =>
    answerAsDevice(device, context, { path: `/payments/orders/${orderIdOf(context.params.id)}/apply` }),
  );
  router.post('/payments/customers/:id/allocate', (context) => {
    const { invoice_ids: ids, ...body } = context.body;
    // Without an array this is false, and spreading false adds nothing, so the device sees no
    // order_ids at all. A single id without the prefix ends the whole request as not found.
    const chosen = Array.isArray(ids) && { order_ids: ids.map((id) => orderIdOf(text(id))) };
    return answerAsDevice(device, context, { body: { ...body, ...chosen } });
  });
  router.get('/invoices/:id/applicable-credits', (context) =>
    answerAsDevice(device, context, { path: `/orders/${orderIdOf(context.params.id)}/applicable-credits` }),
  );
  // The path keeps the credit note's own id; the invoice is named in the body and becomes order_id
  // there.
  router.post('/credit-notes/:id/apply', ({ body: { invoice_id: id, ...body }, ...context }) =>
    answerAsDevice(device, { ...context, body: { ...body, order_id: orderIdOf(text(id)) } }),
  );
  router.get('/customers/:id/statement', async (context) => {
    const statement = record<CustomerStatement>(inInvoices(await recordFromDevice(device, context)));
    const issued = await context.db.all<{ order_id: string }>('SELECT order_id FROM server_invoices');
    const ids = new Set(issued.map(({ order_id: id }) => invoiceIdOf(id)));
    // inInvoices has also renamed orders that were never issued, so those are taken out here by
    // comparing translated ids.
    const invoices = rows<OrderInvoice>(statement.invoices).filter(({ id }) => ids.has(text(id)));
    // Void invoices stay in the list but do not count in the totals.
    const standing = invoices.filter(({ status }) => status !== 'void');
    // Adds whole cents, because fractions drift: 0.1 + 0.2 gives 0.30000000000000004, while 10 +
    // 20 cents gives 0.30.
    const sum = (field: 'total' | 'amount_paid') =>
      pesos(standing.reduce((all, invoice) => all + cents(num(invoice[field])), 0));
    return { ...statement, invoices, total_invoiced: sum('total'), total_paid: sum('amount_paid') };
  });
  for (const path of [
    '/payments/collections',
    '/payments/checks',
    '/payments/:id/collection',
    '/payments/receipt',
    '/reports/aging/invoices',
  ]) {
    router.get(path, async (context) => inInvoices(await recordFromDevice(device, context)));
  }
}

function invoiceIdOf(orderId: string): string {
  return `inv-${orderId}`;
}

/**
 * inv-42 gives 42. The bare order id 42 and a missing id both end as not found.
 */
export function orderIdOf(invoiceId = ''): string {
  return invoiceId.startsWith('inv-') ? invoiceId.slice(4) : notFound('Invoice');
}

/**
 * SO-0012 becomes INV-0012. A number without that prefix stays as it is, and null stays null.
 */
export function invoiceNoOf(orderNo: string | null): string | null {
  return orderNo && orderNo.replace(/^SO-/, 'INV-');
}

/** Created once, however often it is requested. */
async function issue(db: AppDb, orderId: string): Promise<void> {
  // A repeated request keeps the first row, and with it the time of issue by which the list is
  // sorted.
  const isIssued = (await db.all('SELECT 1 FROM server_invoices WHERE order_id = ?', [orderId])).length > 0;
  if (!isIssued) await insertRow(db, 'server_invoices', { order_id: orderId, issued_at: new Date().toISOString() });
}

async function listInvoices(context: RouteContext) {
  requirePermission(context, 'orders.read');
  const { db, query } = context;
  const [status, search, customer] = [query.status, query.search, query.customer_id].map(firstParam);
  const isPayable = firstParam(query.payable) === '1';
  // All invoices are read and filtered afterwards, because their numbers in the INV- form exist
  // only in the finished documents. A search for "inv-0012" would match nothing in the table.
  const all = await db.all<OrderRow & Issued & { customer: string }>(`${ISSUED} ORDER BY issued_at DESC`);
  const found = all
    .map((order) => Object.assign(asInvoice(orderDocRaw(order), order), { customer: customerRefFrom(order.customer) }))
    .filter(
      (invoice) =>
        (!isPayable || invoice.amount_due > 0) &&
        (!status || invoice.status === status) &&
        (!customer || invoice.customer_id === customer) &&
        (!search || invoice.invoice_no?.toLowerCase().includes(search.toLowerCase())),
    );
  return slicePage(found, query);
}

/** Invoices are found among the orders. */
async function withFoundInvoices({ db, query }: RouteContext, group: JsonObject): Promise<JsonObject> {
  // Groups of other kinds pass through unchanged.
  if (group.type !== 'orders') return group;
  const wanted = (firstParam(query.q) ?? '').toLowerCase();
  const all = await db.all<OrderRow & Issued>(ISSUED);
  const found = all
    .map((order) => asInvoice(orderDocRaw(order), order))
    .filter(({ invoice_no: no }) => no?.toLowerCase().includes(wanted))
    .map(({ id, invoice_no: title, total: value, status }) => {
      return { id, title, value, status, kind: 'invoice', target: 'invoices' };
    });
  // The count covers all matches, but at most 8 invoices are shown: 3 orders and 12 invoices give
  // a count of 15 and 8 added rows.
  return { ...group, count: num(group.count) + found.length, rows: [...rows(group.rows), ...found.slice(0, 8)] };
}

async function invoiceDocument(db: AppDbTx, orderId: string) {
  const [issued] = await db.all<OrderRow & Issued>(`${ISSUED} WHERE orders.id = ?`, [orderId]);
  // Also reached for an order that exists but has no invoice yet.
  if (!issued) return notFound('Invoice');
  const [branch = null] = await db.all('SELECT * FROM server_branches WHERE is_main = 1');
  return { ...asInvoice(await orderDocument(db, orderId), issued), branch };
}

/**
 * Serves both the short documents of lists and the full one. The order's id stays in order_id,
 * which leads back to the order after id has been replaced. The requester's whole name goes into
 * first_name, since it is stored in one piece.
 */
function asInvoice<Document extends { order_id: string; invoice_no: string | null }>(order: Document, issued: Issued) {
  return {
    ...order,
    id: invoiceIdOf(order.order_id),
    invoice_no: invoiceNoOf(order.invoice_no),
    terms: issued.terms,
    void_status: issued.void_status,
    void_reason: issued.void_reason,
    void_requested_at: issued.void_requested_at,
    void_requested_by: issued.void_requester && { first_name: issued.void_requester, last_name: null },
  };
}

/** A server has invoices where local mode speaks of a settlement. */
async function withInvoice(db: AppDb, order: JsonObject): Promise<JsonObject> {
  const id = text(order.id);
  const isIssued = (await db.all('SELECT 1 FROM server_invoices WHERE order_id = ?', [id])).length > 0;
  const invoice = isIssued ? await invoiceDocument(db, id) : null;
  const { payment_terms } = await findCustomer(db, text(record<CustomerRef>(order.customer).id));
  const customer = { ...record(order.customer), payment_terms };
  // The undefined settlement overrides the one in the order and is left out when the reply becomes
  // JSON. An order without an invoice gets null and an empty list.
  return { ...order, customer, settlement: undefined, invoice, invoices: invoice ? [invoice] : [] };
}

/** In these replies of local mode, orders take the place of invoices. */
function inInvoices(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(inInvoices);
  if (!isObject(value)) return value;
  // Nested values are translated too, at any depth.
  const shown = Object.fromEntries(Object.entries(value).map(([name, field]) => [name, inInvoices(field)]));
  // An object without a number in text form is not taken for an invoice; only its fields are
  // translated.
  if (typeof value.invoice_no !== 'string') return shown;
  // A record that merely refers to an invoice keeps its own id: { id: 'p1', invoice_id: '42',
  // invoice_no: 'SO-7' } gets invoice_id inv-42 and number INV-7, and p1 stays. Run a reply
  // through this once, since a second pass would make inv-inv-42.
  const id = 'invoice_id' in value ? 'invoice_id' : 'id';
  return { ...shown, [id]: invoiceIdOf(text(value[id])), invoice_no: invoiceNoOf(value.invoice_no) };
}
