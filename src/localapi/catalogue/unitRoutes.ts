import type { AppDbTx } from '@/devicedb/AppDb';
import { requirePermission } from '@/localapi/core/guards';
import { bool, str } from '@/localapi/core/params';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { JsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';

interface UnitRow {
  id: string;
  name: string;
  abbreviation: string | null;
  default_content_unit: string | null;
  is_active: number;
  is_system: number;
  sort_order: number;
}

export function registerUnits(router: Router): void {
  router.get('/units', listUnits);
  router.post('/units', createUnit);
  router.patch('/units/:id', updateUnit);
  router.delete('/units/:id', deleteUnit);
}

async function listUnits(context: RouteContext) {
  requirePermission(context, 'products.read');
  return { data: (await listUnitRows(context.db)).map(unitRecord) };
}

async function createUnit(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const id = newId();
  await context.db.transaction(async (tx) => {
    const orders = (await listUnitRows(tx)).map((unit) => unit.sort_order);
    const body = { name: null, ...context.body };
    await saveUnitTx(tx, body, {
      id,
      name: '',
      abbreviation: null,
      default_content_unit: null,
      is_active: 1,
      is_system: 0,
      sort_order: Math.max(0, ...orders) + 1,
    });
  });
  return ok({ data: unitRecord(await findUnit(context.db, id)) }, 201);
}

async function updateUnit(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const { id } = context.params;
  await context.db.transaction(async (tx) => saveUnitTx(tx, context.body, await findUnit(tx, id)));
  return { data: unitRecord(await findUnit(context.db, id)) };
}

async function deleteUnit(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  await context.db.transaction(async (tx) => {
    const { id, name, is_system } = await findUnit(tx, context.params.id);
    if (is_system === 1) fail(422, 'System units cannot be deleted. Deactivate it instead.');
    // Products know their units by name.
    const products = await tx.all(
      'SELECT 1 FROM products WHERE ? COLLATE NOCASE IN (base_unit, purchase_pack_unit) LIMIT 1',
      [name],
    );
    if (products.length > 0) await tx.run('UPDATE units SET is_active = 0 WHERE id = ?', [id]);
    else await tx.run('DELETE FROM units WHERE id = ?', [id]);
  });
  return { message: 'Unit deleted.' };
}

async function saveUnitTx(tx: AppDbTx, body: JsonObject, stored: UnitRow): Promise<void> {
  const { id, sort_order } = stored;
  const name = 'name' in body ? (str(body.name) ?? invalid('name', 'The name field is required.')) : stored.name;
  const namesakes = await tx.all('SELECT 1 FROM units WHERE name = ? COLLATE NOCASE AND id <> ?', [name, id]);
  if (namesakes.length > 0) invalid('name', 'A unit with this name already exists.');
  const contentUnit = 'default_content_unit' in body ? str(body.default_content_unit) : stored.default_content_unit;
  const isActive = 'is_active' in body ? Number(bool(body.is_active)) : stored.is_active;
  await tx.run(
    `INSERT INTO units (id, name, default_content_unit, is_active, sort_order) VALUES (?, ?, ?, ?, ?)
    ON CONFLICT (id) DO UPDATE SET
      name = excluded.name, default_content_unit = excluded.default_content_unit, is_active = excluded.is_active`,
    [id, name, contentUnit, isActive, sort_order],
  );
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

function unitRecord(unit: UnitRow) {
  return { ...unit, is_active: unit.is_active === 1, is_system: unit.is_system === 1 };
}
