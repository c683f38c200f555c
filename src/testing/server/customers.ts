/*
 * Adds payment on delivery and blocking to the customer routes. Database triggers rewrite terms
 * and due dates while orders and ledger entries are being written, so no route has to do it. The
 * routes take the device router's reply and merge in what the rules add. Blocks live in a table of
 * their own: saving a customer changes it, and both the refusal of orders and the customer records
 * read it through isBlocked.
 */
import type { AppDb } from '@/devicedb/AppDb';
import { saveRow } from '@/devicedb/rows';
import { fail } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { findCustomer } from '@/localapi/customers/customers';
import { OPEN_SQL } from '@/localapi/customers/orderAccount';
import { DAY } from '@/rules/businessTime';
import type { JsonObject } from '@/rules/jsonObject';
import { record, rows, text } from '@/rules/wire';

import { answerAsDevice, recordFromDevice } from './answerAsDevice';

/** Runs for each new workspace. With "pay on delivery", an invoice is due at once. */
export async function makeCustomerRules(db: AppDb): Promise<void> {
  const isCod = "(SELECT payment_terms FROM customers WHERE id = NEW.customer_id) = 'cod'";
  // An order inserted as pending is left alone until the second trigger sees it confirmed; one
  // inserted with another status is changed at once. Ledger entries without a due date stay
  // without one.
  await db.exec(`
    CREATE TABLE server_blocked_customers (customer_id TEXT PRIMARY KEY);
    CREATE TRIGGER server_cod_sold AFTER INSERT ON orders WHEN NEW.status != 'pending' AND ${isCod} BEGIN
      UPDATE orders SET terms = 'cod', due_date = order_date WHERE id = NEW.id;
    END;
    CREATE TRIGGER server_cod_confirmed AFTER UPDATE OF status ON orders WHEN NEW.status = 'confirmed' AND ${isCod} BEGIN
      UPDATE orders SET terms = 'cod', due_date = order_date WHERE id = NEW.id;
    END;
    CREATE TRIGGER server_cod_charged AFTER INSERT ON customer_ar_ledger WHEN ${isCod} BEGIN
      UPDATE customer_ar_ledger SET due_date = transaction_date WHERE id = NEW.id AND due_date IS NOT NULL;
    END;
  `);
}

/** Customers can pay on delivery and be blocked, and their list shows who is late. */
export function registerCustomerRules(router: Router, device: Router): void {
  router.get('/customers', async (context) => {
    const page = await recordFromDevice(device, context);
    return { ...page, data: await Promise.all(rows(page.data).map((customer) => withRules(context.db, customer))) };
  });
  router.get('/customers/:id', async (context) => withRules(context.db, await recordFromDevice(device, context)));
  router.put('/customers/:id', async (context) => {
    const { db, body } = context;
    // The terms are read before the device saves and written back afterwards, so this route leaves
    // them as they were, whatever the body says. The credit route below changes them.
    const { id, payment_terms } = await findCustomer(db, context.params.id);
    const saved = await recordFromDevice(device, context);
    await saveRow(db, 'customers', id, { payment_terms });
    // A body without the field leaves the block as it is. Deleting first lets a customer who is
    // already blocked be blocked again without breaking the primary key.
    if ('is_blocked' in body) {
      await db.run('DELETE FROM server_blocked_customers WHERE customer_id = ?', [id]);
      if (body.is_blocked === true) await db.run('INSERT INTO server_blocked_customers VALUES (?)', [id]);
    }
    return withRules(db, saved);
  });

  router.get('/customers/:id/credit', async (context) => {
    const { payment_terms } = await findCustomer(context.db, context.params.id);
    const credit = await recordFromDevice(device, context);
    return { ...credit, account: { ...record(credit.account), payment_terms } };
  });
  router.put('/customers/:id/credit', async (context) => {
    const { id, payment_terms: before } = await findCustomer(context.db, context.params.id);
    // An absent field falls back to the terms read before, and the device gets the body without
    // it.
    const { payment_terms: terms = before, ...body } = context.body;
    const saved = await answerAsDevice(device, context, { body });
    await saveRow(context.db, 'customers', id, { payment_terms: text(terms) });
    return saved;
  });
}

export async function refuseBlocked({ db, body }: RouteContext): Promise<void> {
  if (await isBlocked(db, text(body.customer_id))) fail(422, 'This customer is blocked and gets no orders.');
}

async function isBlocked(db: AppDb, id: string): Promise<boolean> {
  return (await db.all('SELECT 1 FROM server_blocked_customers WHERE customer_id = ?', [id])).length > 0;
}

async function withRules(db: AppDb, customer: JsonObject): Promise<JsonObject> {
  const id = text(customer.id);
  // min() gives one row even if no order matches, with NULL in it, so a customer who owes nothing
  // has a null due date.
  const [{ due } = { due: null }] = await db.all<{ due: string | null }>(
    `SELECT min(due_date) AS due FROM orders WHERE customer_id = ? AND ${OPEN_SQL}`,
    [id],
  );
  const blocked = await isBlocked(db, id);
  // A due date 3.5 days back gives 3 days; one still ahead gives a negative number and so 0. The
  // terms are read afresh, because the customer passed in may show them as they were before the
  // PUT route restored them.
  return {
    ...customer,
    payment_terms: (await findCustomer(db, id)).payment_terms,
    days_past_due: due === null ? 0 : Math.max(0, Math.floor((Date.now() - Date.parse(due)) / DAY)),
    is_blocked: blocked,
    ...(blocked && { account_status: 'blocked' }),
  };
}
