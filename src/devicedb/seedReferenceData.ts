import { newId } from '@/rules/newId';

import type { AppDb } from './AppDb';

/** Fills each table that has no rows. One statement per table, so that a stop leaves it empty or complete. */
export async function seedReferenceData(db: AppDb): Promise<void> {
  // As at every start but the first.
  const [found] = await db.all<{ both: number }>(
    'SELECT EXISTS (SELECT 1 FROM discount_types) AND EXISTS (SELECT 1 FROM expense_categories) AS both',
  );
  if (found?.both === 1) return;
  await db.run(
    `INSERT INTO discount_types (id, name, code, type, value, requires_id, requires_vat_exemption, sort_order)
    WITH seeds AS (VALUES
      (?, 'Senior Citizen', 'SC', 'percentage', 20, 1, 1, 1),
      (?, 'PWD', 'PWD', 'percentage', 20, 1, 1, 2)
    )
    SELECT * FROM seeds WHERE NOT EXISTS (SELECT 1 FROM discount_types)`,
    [newId(), newId()],
  );
  await db.run(
    `INSERT INTO expense_categories (id, name, color)
    WITH seeds AS (VALUES
      (?, 'Rent', '#6c63ff'),
      (?, 'Utilities', '#f97316'),
      (?, 'Salaries', '#16a37b'),
      (?, 'Supplies', '#3b82f6'),
      (?, 'Transportation', '#d97706'),
      (?, 'Miscellaneous', '#7070a0')
    )
    SELECT * FROM seeds WHERE NOT EXISTS (SELECT 1 FROM expense_categories)`,
    Array.from({ length: 6 }, newId),
  );
}
