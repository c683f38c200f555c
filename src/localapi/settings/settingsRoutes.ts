import type { AppDb } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { getLogoUri, readTenant, setLogoUri, writeTenant } from '@/devicedb/tenant';
import { getFileStore } from '@/localapi/core/fileStore';
import { filesFrom } from '@/localapi/core/forms';
import { requirePermission } from '@/localapi/core/guards';
import { keepPicture } from '@/localapi/core/keepPicture';
import { trimmed } from '@/localapi/core/params';
import { invalid } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { TenantRecord } from '@/rules/records/TenantRecord';

const LOGO = { field: 'logo', name: 'logo', kilobytes: 1048 };

const SETTINGS_MODULES = [
  moduleRow('products', 'Products', 'Catalog, categories, units and price levels.'),
  moduleRow('inventory', 'Inventory', 'Stock levels, batches, receiving and adjustments.'),
  moduleRow('orders', 'Orders', 'Customer orders and returns.'),
  moduleRow('customers', 'Customers', 'Customers, credit and statements.'),
  moduleRow('expenses', 'Expenses', 'Expense tracking with void approval.'),
  moduleRow('pos', 'Point of Sale', 'Register, sessions and POS returns.'),
  moduleRow('distribution', 'Distribution', 'Distribution records and recalls.'),
  moduleRow('loyalty', 'Loyalty', 'Customer loyalty points.'),
  moduleRow('animal_bite_center', 'Animal Bite Center', 'Not available on a local install.', false),
  moduleRow('branch_catalog', 'Branch Catalog', 'Not available on a local install.', false),
];

export function registerSettings(router: Router): void {
  router.get('/settings/tenant', showTenant);
  router.put('/settings/tenant', saveTenant);
  router.post('/settings/tenant/logo', uploadLogo);
  router.delete('/settings/tenant/logo', removeLogo);
  router.get('/settings/modules', listModules);
}

async function showTenant(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  return { data: await readTenant(context.db) };
}

async function saveTenant(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const { db, body } = context;
  if ('name' in body && !trimmed(body.name)) invalid('name', 'The company name is required.');
  return { data: await writeTenant(db, body) };
}

async function uploadLogo(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  const [file] = filesFrom(context.form, 'logo');
  if (!file) return invalid('logo', 'The logo field is required.');
  const { url } = await keepPicture('logo', file, LOGO);
  try {
    return { data: await replaceLogo(context.db, url) };
  } catch (error) {
    await getFileStore().remove(url);
    throw error;
  }
}

async function removeLogo(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  await replaceLogo(context.db, null);
  return { message: 'Logo removed.' };
}

function listModules(context: RouteContext) {
  requirePermission(context, 'settings.manage');
  return { data: SETTINGS_MODULES };
}

async function replaceLogo(db: AppDb, url: string | null): Promise<TenantRecord> {
  const { previous, tenant } = await inTransaction(db, async (tx) => {
    const replaced = await getLogoUri(tx);
    await setLogoUri(tx, url);
    return { previous: replaced, tenant: await readTenant(tx) };
  });
  if (previous !== null) await getFileStore().remove(previous);
  return tenant;
}

function moduleRow(key: string, name: string, description: string, isEnabled = true) {
  return { key, name, description, is_enabled: isEnabled };
}
