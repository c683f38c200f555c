import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { newId } from '@/rules/newId';

export interface ExpenseCategory {
  id: string;
  name: string;
  color: string | null;
  isActive: boolean;
}

/** By name. Only the active ones by default: the others belong to older expenses. */
export async function listExpenseCategories(db: AppDbTx, { all = false } = {}): Promise<ExpenseCategory[]> {
  const rows = await db.all<Omit<ExpenseCategory, 'isActive'> & { is_active: number }>(
    `SELECT id, name, color, is_active FROM expense_categories ${all ? '' : 'WHERE is_active = 1'}
    ORDER BY name COLLATE NOCASE, rowid`,
  );
  return rows.map(({ id, name, color, is_active }) => ({ id, name, color, isActive: is_active === 1 }));
}

/** Returns its id. */
export async function createExpenseCategory(
  db: AppDbTx,
  { name, color = null, isActive = true }: Pick<ExpenseCategory, 'name'> & Partial<ExpenseCategory>,
): Promise<string> {
  const id = newId();
  await insertRow(db, 'expense_categories', { id, name: name.trim(), color, is_active: isActive ? 1 : 0 });
  return id;
}
