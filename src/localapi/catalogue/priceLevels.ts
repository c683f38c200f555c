import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { isNameTaken } from '@/localapi/core/namesakes';
import { UserError } from '@/localapi/core/UserError';
import { withFlags } from '@/localapi/core/withFlags';

/** The selling price of a product is its price at the default level. All other levels may have their own. */
export interface PriceLevel {
  id: string;
  name: string;
  code: string | null;
  description: string | null;
  markupPercent: number | null;
  sortOrder: number;
  isDefault: boolean;
  isActive: boolean;
}

export async function listPriceLevels(db: AppDbTx, { activeOnly = false } = {}): Promise<PriceLevel[]> {
  const levels = await db.all<PriceLevel>(
    `SELECT id, name, code, description, markup_percent AS markupPercent, sort_order AS sortOrder,
      is_default AS isDefault, is_active AS isActive
    FROM price_levels
    WHERE is_active = 1 OR ? = 0
    ORDER BY sort_order, name`,
    [activeOnly ? 1 : 0],
  );
  return withFlags(levels, 'isDefault', 'isActive');
}

/** Null for a customer without a price level, undefined if there is no such customer. */
export async function getCustomerPriceLevelId(db: AppDbTx, customerId: string): Promise<string | null | undefined> {
  const [customer] = await db.all<{ price_level_id: string | null }>(
    'SELECT price_level_id FROM customers WHERE id = ?',
    [customerId],
  );
  return customer?.price_level_id;
}

export async function createPriceLevelTx(tx: AppDbTx, level: PriceLevel): Promise<void> {
  await prepareSave(tx, level);
  await insertRow(tx, 'price_levels', columns(level));
}

export async function updatePriceLevelTx(tx: AppDbTx, level: PriceLevel): Promise<void> {
  await prepareSave(tx, level);
  await saveRow(tx, 'price_levels', level.id, columns(level));
}

/**
 * Refuses before it writes anything, because other requests can read unfinished changes. Exactly one level stays the
 * default.
 */
async function prepareSave(tx: AppDbTx, level: PriceLevel): Promise<void> {
  const { id, name, isActive, isDefault } = level;
  const isTaken = isNameTaken(await listPriceLevels(tx), name, id);
  if (isTaken) throw new UserError(`A price level named “${name}” already exists.`);
  if (!isActive) await assertNotInUse(tx, level);
  if (isDefault) await tx.run('UPDATE price_levels SET is_default = 0');
}

function columns(level: PriceLevel) {
  return {
    id: level.id,
    name: level.name,
    code: level.code,
    description: level.description,
    markup_percent: level.markupPercent,
    sort_order: level.sortOrder,
    is_default: Number(level.isDefault),
    is_active: Number(level.isActive),
  };
}

async function assertNotInUse(tx: AppDbTx, { id, isDefault }: PriceLevel): Promise<void> {
  if (isDefault) throw new UserError('Pick another default level before disabling this one.');
  const customers = await tx.all(
    `SELECT 1 FROM customers JOIN price_levels ON price_levels.id = price_level_id
    WHERE price_level_id = ? AND price_levels.is_active = 1 LIMIT 1`,
    [id],
  );
  if (customers.length > 0) throw new UserError('Customers use this level — move them first.');
}
