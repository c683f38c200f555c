import type { AppDbTx } from '@/devicedb/AppDb';

export interface CustomerRow {
  id: string;
  name: string;
  payment_terms: string;
  current_balance: number;
  price_level_id: string | null;
  price_level_name: string | null;
}

/** Finds inactive customers too. */
export async function loadCustomer(db: AppDbTx, id: string): Promise<CustomerRow | null> {
  const [customer] = await db.all<CustomerRow>(
    `SELECT customers.*, price_levels.name AS price_level_name
    FROM customers LEFT JOIN price_levels ON price_levels.id = price_level_id
    WHERE customers.id = ?`,
    [id],
  );
  return customer ?? null;
}
