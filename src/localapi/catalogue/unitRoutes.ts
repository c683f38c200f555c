import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { isNameTaken } from '@/localapi/core/namesakes';
import { bool, trimmed } from '@/localapi/core/params';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { requestId } from '@/localapi/core/requestId';
import type { Stored } from '@/localapi/core/withFlags';
import type { JsonObject } from '@/rules/jsonObject';
import type { UnitRecord } from '@/rules/records/CatalogueRecords';

type UnitRow = Stored<UnitRecord>;

export function registerUnits(router: Router): void {
  router.get('/units', listUnits);
  router.post('/units', createUnit);
  router.patch('/units/:id', updateUnit);
  router.delete('/units/:id', deleteUnit);
}

async function listUnits(context: RouteContext) {
  requirePermission(context, 'products.read', 'settings.manage');
  return { data: (await listUnitRows(context.db)).map(unitRecord) };
}

async function createUnit(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const id = await requestId(context);
  const data = await inTransaction(context.db, async (tx) => {
    const units = await listUnitRows(tx);
    const earlier = units.find((unit) => unit.id === id);
    if (earlier) return unitRecord(earlier);
    const orders = units.map((unit) => unit.sort_order);
    const body = { name: null, ...context.body };
    const unit = await readUnit(tx, body, {
      id,
      name: '',
      abbreviation: null,
      default_content_unit: null,
      is_active: 1,
      is_system: 0,
      sort_order: Math.max(0, ...orders) + 1,
    });
    await insertRow(tx, 'units', { ...unit });
    return unitRecord(unit);
  });
  return ok({ data }, 201);
}

async function updateUnit(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const data = await inTransaction(context.db, async (tx) => {
    const stored = await findUnit(tx, context.params.id);
    const unit = await readUnit(tx, context.body, stored);
    await saveRow(tx, 'units', unit.id, { ...unit });
    if (unit.name !== stored.name) await renameEverywhere(tx, stored.name, unit.name);
    return unitRecord(unit);
  });
  return { data };
}

async function deleteUnit(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const message = await inTransaction(context.db, async (tx) => {
    const { id, name, is_system } = await findUnit(tx, context.params.id);
    if (is_system === 1) fail(422, 'System units cannot be deleted. Deactivate it instead.');
    const products = await tx.all(`SELECT 1 FROM products WHERE ${USES_UNIT} LIMIT 1`, [name]);
    if (products.length === 0) {
      await tx.run('DELETE FROM units WHERE id = ?', [id]);
      return 'Unit deleted.';
    }
    await saveRow(tx, 'units', id, { is_active: 0 });
    return 'Unit deactivated.';
  });
  return { message };
}

/** Products know their units by name. */
const USES_UNIT = '?1 COLLATE NOCASE IN (base_unit, purchase_pack_unit)';

/** Updates their timestamp, which tells the register that they have changed. */
async function renameEverywhere(tx: AppDbTx, before: string, after: string): Promise<void> {
  await tx.run(
    `UPDATE products SET
      base_unit = iif(base_unit = ?1 COLLATE NOCASE, ?2, base_unit),
      purchase_pack_unit = iif(purchase_pack_unit = ?1 COLLATE NOCASE, ?2, purchase_pack_unit),
      updated_at = ?3
    WHERE ${USES_UNIT}`,
    [before, after, new Date().toISOString()],
  );
  await tx.run('UPDATE units SET default_content_unit = ? WHERE default_content_unit = ? COLLATE NOCASE', [
    after,
    before,
  ]);
}

/** The stored unit with the changes from the request. */
async function readUnit(tx: AppDbTx, body: JsonObject, stored: UnitRow): Promise<UnitRow> {
  const name = 'name' in body ? (trimmed(body.name) ?? invalid('name', 'The name field is required.')) : stored.name;
  if (isNameTaken(await listUnitRows(tx), name, stored.id)) invalid('name', 'A unit with this name already exists.');
  return {
    ...stored,
    name,
    default_content_unit:
      'default_content_unit' in body ? trimmed(body.default_content_unit) : stored.default_content_unit,
    is_active: 'is_active' in body ? Number(bool(body.is_active)) : stored.is_active,
  };
}

async function listUnitRows(db: AppDbTx): Promise<UnitRow[]> {
  return db.all(
    `SELECT id, name, abbreviation, default_content_unit, is_active, is_system, sort_order
    FROM units
    ORDER BY is_system DESC, sort_order, name COLLATE NOCASE`,
  );
}

async function findUnit(db: AppDbTx, id: string | undefined): Promise<UnitRow> {
  return (await listUnitRows(db)).find((unit) => unit.id === id) ?? notFound('Unit');
}

function unitRecord(unit: UnitRow): UnitRecord {
  return { ...unit, is_active: unit.is_active === 1, is_system: unit.is_system === 1 };
}
