import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import type { SqlValue } from '@/platform/database/driver';

type Fields = Record<string, SqlValue>;

/** Documents written straight into the database, for reports over many of them. Each one's number is also its id. */
export async function addSale(db: AppDbTx, no: string, at: string, total: number, sale: Fields = {}): Promise<void> {
  const row = { id: no, transaction_no: no, transacted_at: at, created_at: at, total_amount: total, ...sale };
  await insertRow(db, 'pos_transactions', row);
}

export async function addSaleLine(
  db: AppDbTx,
  sale: string,
  product: string,
  quantity: number,
  lineTotal: number,
  line: Fields = {},
): Promise<void> {
  const row = { id: `${sale} ${product}`, transaction_id: sale, product_id: product, product_name: product };
  const amounts = { quantity, unit_price: 0, line_total: lineTotal, created_at: new Date().toISOString() };
  await insertRow(db, 'pos_transaction_items', { ...row, ...amounts, ...line });
}

/** An order of Ana's, unless another customer is named. */
export async function addOrder(db: AppDbTx, no: string, at: string, total: number, order: Fields = {}): Promise<void> {
  const row = { id: no, order_no: no, customer_id: 'Ana', status: 'confirmed', order_date: at, created_at: at };
  await insertRow(db, 'orders', { ...row, subtotal: total, total_amount: total, ...order });
}

export async function addPayment(
  db: AppDbTx,
  no: string,
  at: string,
  amount: number,
  payment: Fields = {},
): Promise<void> {
  const row = { id: no, payment_no: no, customer_id: 'Ana', method: 'cash', amount, paid_at: at, created_at: at };
  await insertRow(db, 'payments', { ...row, ...payment });
}

export async function addExpense(
  db: AppDbTx,
  description: string,
  at: string,
  total: number,
  expense: Fields = {},
): Promise<void> {
  const row = { id: description, description, total_amount: total, expense_date: at, created_at: at, updated_at: at };
  await insertRow(db, 'expenses', { ...row, ...expense });
}
