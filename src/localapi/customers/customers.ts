import type { AppDbTx } from '@/devicedb/AppDb';
import { notFound } from '@/localapi/core/replies';
import type { Centavos } from '@/rules/money';

/** A row of `customers` with the name of its price level. */
export interface CustomerRow {
  id: string;
  customer_no: string | null;
  name: string;
  phone: string | null;
  email: string | null;
  /** A single line, taken from the default address. */
  address: string | null;
  /** Null means no limit. */
  credit_limit: Centavos | null;
  /** Above 0, the customer owes money. Only the ledger changes this. */
  current_balance: Centavos;
  payment_terms: string;
  is_active: number;
  created_at: string;
  updated_at: string;
  price_level_id: string | null;
  price_level_name: string | null;
  type: string;
  first_name: string | null;
  last_name: string | null;
  company_name: string | null;
  mobile: string | null;
  tin: string | null;
  fda_license_no: string | null;
  notes: string | null;
  /** A JSON list. */
  addresses: string | null;
  credit_hold: number;
  credit_hold_reason: string | null;
  interest_rate: number;
  grace_period_days: number;
}

export const CUSTOMER_SELECT = `SELECT customers.*, price_levels.name AS price_level_name
  FROM customers LEFT JOIN price_levels ON price_levels.id = price_level_id`;

/** Finds inactive customers too. */
export async function loadCustomer(db: AppDbTx, id: string): Promise<CustomerRow | null> {
  const [customer] = await db.all<CustomerRow>(`${CUSTOMER_SELECT} WHERE customers.id = ?`, [id]);
  return customer ?? null;
}

export async function findCustomer(db: AppDbTx, id = ''): Promise<CustomerRow> {
  return (await loadCustomer(db, id)) ?? notFound('Customer');
}

/** The columns of a customer that `customerRef` reads. */
export type CustomerRefRow = Pick<CustomerRow, (typeof REF_COLUMNS)[number] | 'price_level_name'>;

const REF_COLUMNS = [
  'id',
  'customer_no',
  'type',
  'name',
  'first_name',
  'last_name',
  'company_name',
  'email',
  'phone',
  'mobile',
  'payment_terms',
  'price_level_id',
  'addresses',
  'address',
] as const;

/** A column for a list of documents: the `CustomerRefRow` of this customer as JSON, or null. */
export function customerJsonSql(id: string): string {
  const columns = REF_COLUMNS.map((column) => `'${column}', customers.${column}`).join(', ');
  return `(SELECT json_object(${columns}, 'price_level_name', price_levels.name)
    FROM customers LEFT JOIN price_levels ON price_levels.id = price_level_id
    WHERE customers.id = ${id})`;
}
