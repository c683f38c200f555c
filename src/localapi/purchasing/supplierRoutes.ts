import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, likePattern, trimmed } from '@/localapi/core/params';
import { plainlyFoundSql } from '@/localapi/core/plainlyFoundSql';
import { countRows, readPage } from '@/localapi/core/readPage';
import { invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { isMade, requestId } from '@/localapi/core/requestId';
import type { Stored } from '@/localapi/core/withFlags';
import type { JsonObject } from '@/rules/jsonObject';
import type { SupplierRecord } from '@/rules/records/SupplierRecord';

import { createSupplierTx, updateSupplierTx, type Supplier } from './suppliers';

type SupplierRow = Stored<SupplierRecord>;

const SUPPLIERS = `
  SELECT id, name, contact_person, phone, email, tin, address, notes, is_active,
    (
      SELECT count(*) FROM goods_receipts WHERE supplier_id = suppliers.id AND status <> 'cancelled'
    ) AS goods_receipts_count
  FROM suppliers`;

export function registerSuppliers(router: Router): void {
  router.get('/inventory/suppliers', listSuppliers);
  router.get('/inventory/suppliers/:id', showSupplier);
  router.post('/inventory/suppliers', createSupplier);
  router.put('/inventory/suppliers/:id', updateSupplier);
  router.delete('/inventory/suppliers/:id', deleteSupplier);
}

async function listSuppliers(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db, query } = context;
  const search = trimmed(firstParam(query.search));
  const { where, params } = givenFilters([
    ['is_active = ?', firstParam(query.active_only) === '1' ? 1 : null],
    [plainlyFoundSql('concat_ws(char(10), name, contact_person, phone)', '?'), search && likePattern(search)],
  ]);
  const found = await readPage<SupplierRow>(db, query, {
    total: await countRows(db, `suppliers WHERE ${where}`, params),
    params,
    sql: `${SUPPLIERS} WHERE ${where} ORDER BY name COLLATE NOCASE, id LIMIT ? OFFSET ?`,
  });
  return { ...found, data: found.data.map(supplierRecord) };
}

async function showSupplier(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  return findSupplier(context.db, context.params.id);
}

async function createSupplier(context: RouteContext) {
  requirePermission(context, 'inventory.receive');
  const supplier = readSupplier(context.body);
  const id = await requestId(context);
  const record = await inTransaction(context.db, async (tx) => {
    if (!(await isMade(tx, 'suppliers', id))) await createSupplierTx(tx, supplier, id);
    return findSupplier(tx, id);
  });
  return ok(record, 201);
}

async function updateSupplier(context: RouteContext) {
  requirePermission(context, 'inventory.receive');
  const { body, db, params } = context;
  return inTransaction(db, async (tx) => {
    const { id } = await findSupplier(tx, params.id);
    await updateSupplierTx(tx, id, readSupplier(body));
    return findSupplier(tx, id);
  });
}

async function deleteSupplier(context: RouteContext) {
  requirePermission(context, 'inventory.receive');
  await context.db.transaction(async (tx) => {
    const { id, name } = await findSupplier(tx, context.params.id);
    const receipts = await tx.all('SELECT 1 FROM goods_receipts WHERE supplier_id = ? LIMIT 1', [id]);
    if (receipts.length > 0) invalid('supplier', `${name} has purchase orders — deactivate it instead.`);
    await tx.run('DELETE FROM suppliers WHERE id = ?', [id]);
  });
  return { message: 'Supplier deleted.' };
}

/** The whole supplier: fields that the request leaves out become empty. */
function readSupplier(body: JsonObject): Supplier {
  const name = trimmed(body.name) ?? invalid('name', 'The supplier name is required.');
  const email = trimmed(body.email);
  if (email !== null && !/^\S+@\S+\.\S+$/.test(email)) invalid('email', 'The email must be a valid email address.');
  return {
    name,
    email,
    contact_person: trimmed(body.contact_person),
    phone: trimmed(body.phone),
    tin: trimmed(body.tin),
    address: trimmed(body.address),
    notes: trimmed(body.notes),
    is_active: body.is_active !== false && body.is_active !== 0,
  };
}

async function findSupplier(db: AppDbTx, id = ''): Promise<SupplierRecord> {
  const [row] = await db.all<SupplierRow>(`${SUPPLIERS} WHERE id = ?`, [id]);
  return row ? supplierRecord(row) : notFound('Supplier');
}

function supplierRecord(row: SupplierRow): SupplierRecord {
  return { ...row, is_active: row.is_active === 1 };
}
