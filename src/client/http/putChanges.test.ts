import { expect, test, vi } from 'vitest';

import { accountDraft, fetchBankAccounts, NEW_ACCOUNT, saveBankAccount } from '@/client/admin/bankAccounts';
import { branchDraft, fetchBranchOptions, saveBranch } from '@/client/admin/branches';
import { discountDraft, fetchDiscountTypes, saveDiscountType } from '@/client/admin/discountTypes';
import { fetchPaymentMethodRows, methodDraft, savePaymentMethod } from '@/client/admin/paymentMethods';
import { fetchRoles, saveRolePermissions } from '@/client/admin/roles';
import { fetchUnitRows, saveUnit, unitDraft } from '@/client/admin/units';
import { fetchUsers, saveUser, userDraft } from '@/client/admin/users';
import { fetchCredit } from '@/client/customers/credit';
import { saveCreditSettings, settingsDraft } from '@/client/customers/creditSettings';
import { fetchCustomerDraft, NEW_ADDRESS, saveCustomer } from '@/client/customers/customerDraft';
import { fetchSupplierList, NEW_SUPPLIER, saveSupplier, supplierDraft } from '@/client/inventory/suppliers';
import {
  branchProductDraft,
  bulkAssignBranchProducts,
  fetchBranchProducts,
  updateBranchProduct,
} from '@/client/products/branchProducts';
import { createUser } from '@/localapi/people/users';
import { categoryDraft, fetchCategories, NEW_CATEGORY, saveCategory } from '@/client/products/categories';
import { batchDraft, fetchProductBatches, updateBatch } from '@/client/products/lots';
import { fetchPriceLevels, levelDraft, NEW_LEVEL, savePriceLevel } from '@/client/products/priceLevels';
import { fetchProduct, formFromProduct, saveProduct } from '@/client/products/products';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { fetchLoyalty, saveLoyalty } from '@/client/settings/loyaltySettings';
import { fetchTenant, mapTenant, preferencesBody, profileBody } from '@/client/settings/tenantSettings';
import { LOST } from '@/testing/failures';
import { guest } from '@/testing/guest';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openServerShop } from '@/testing/serverShop';
import { openShop, type Shop } from '@/testing/shop';

import { api } from './api';
import { EP } from './endpoints';
import { giveUpChanges, putChanges, type Edited } from './putChanges';

/** Two people have opened the last of these records. One saves a change, then the other. */
function page<Draft extends object>(
  read: () => Promise<readonly Draft[]>,
  save: (draft: Edited<Draft>, key: string) => Promise<unknown>,
  theirs: Partial<Draft>,
  mine: Partial<Draft>,
  after: object = { ...theirs, ...mine },
) {
  return async () => {
    const opened = (await read()).at(-1);
    if (!opened) throw new Error('There is no such record.');
    await save({ ...opened, ...theirs, opened }, '');
    await save({ ...opened, ...mine, opened }, '');
    const isSame = (draft: Draft) => !('id' in draft && 'id' in opened) || draft.id === opened.id;
    expect((await read()).find(isSame)).toMatchObject(after);
  };
}

const saveTenant =
  <Draft extends object>(body: (draft: Draft) => object) =>
  (draft: Edited<Draft>) =>
    putChanges(EP.SETTINGS.TENANT, draft, body);

const PAGES = {
  'a user': page(
    async () => (await fetchUsers('Ben', 1)).rows.map(userDraft),
    saveUser,
    { isActive: false, roleId: 'role_cashier' },
    { name: 'Benjie' },
  ),
  'a role': page(
    async () => (await fetchRoles()).filter(({ name }) => name === 'Clerk'),
    saveRolePermissions,
    { permissionIds: ['orders.read'] },
    { permissionIds: ['customers.read', 'orders.read', 'reports.read'] },
    { permissionIds: ['orders.read', 'reports.read'] },
  ),
  'a unit': page(async () => (await fetchUnitRows()).map(unitDraft), saveUnit, { isActive: false }, { content: 'pc' }),
  'a discount type': page(
    async () => (await fetchDiscountTypes()).map(discountDraft),
    saveDiscountType,
    { value: '7', modules: ['pos'] },
    { description: 'For regulars' },
  ),
  'a payment method': page(
    async () => (await fetchPaymentMethodRows()).map(methodDraft),
    savePaymentMethod,
    { isActive: false },
    { sortOrder: '7' },
  ),
  'a bank account': page(
    async () => (await fetchBankAccounts()).map(accountDraft),
    saveBankAccount,
    { last: '1234' },
    { notes: 'Deposits' },
  ),
  'a supplier': page(
    async () => (await fetchSupplierList(1, '')).rows.map(supplierDraft),
    saveSupplier,
    { phone: '0917', isActive: false },
    { name: 'Mercury' },
  ),
  'a category': page(
    async () => (await fetchCategories()).map(categoryDraft),
    saveCategory,
    { isActive: false },
    { name: 'Sodas' },
  ),
  'a price level': page(
    async () => (await fetchPriceLevels()).map(levelDraft),
    savePriceLevel,
    { markup: '12' },
    { description: 'For stores' },
  ),
  'a lot': page(
    async () => (await fetchProductBatches('soap')).map(batchDraft),
    (draft) => updateBatch('soap', draft),
    { expiry: '2026-06-30' },
    { lot: 'B-2' },
  ),
  'a product': page(
    async () => [formFromProduct(await fetchProduct('soap'))],
    async (draft) => saveProduct(draft, await fetchPriceLevels(), ''),
    { name: 'Bar soap', tiers: { pl_wholesale: '45' } },
    { tiers: { pl_dealer: '40' } },
    { name: 'Bar soap', tiers: { pl_wholesale: '45', pl_dealer: '40' } },
  ),
  "a product's packs": page(
    async () => [formFromProduct(await fetchProduct('soap'))],
    async (draft) => saveProduct(draft, [], ''),
    { packUnit: 'sack', packSize: '25' },
    { packSize: '10' },
    { packUnit: 'box', packSize: '10' },
  ),
  'a customer': page(
    async () => [await fetchCustomerDraft('ana')],
    saveCustomer,
    { phone: '0917', addresses: [{ ...NEW_ADDRESS, line1: 'Market' }] },
    { notes: 'Pays on Fridays', addresses: [{ ...NEW_ADDRESS, line1: 'Home' }] },
    { phone: '0917', notes: 'Pays on Fridays', addresses: [{ line1: 'Market' }, { line1: 'Home' }] },
  ),
  'credit settings': page(
    async () => [settingsDraft(await fetchCredit('ana'))],
    (draft) => saveCreditSettings('ana', draft),
    { creditLimit: '9000', interestRate: '2', reason: 'Regular' },
    { gracePeriodDays: '5', reason: 'Asked for it' },
    { creditLimit: '9000', interestRate: '2', gracePeriodDays: '5' },
  ),
  'the company profile': page(
    async () => [mapTenant(await fetchTenant())],
    saveTenant(profileBody),
    { phone: '0917' },
    { city: 'Marikina' },
  ),
  preferences: page(
    async () => [mapTenant(await fetchTenant()).prefs],
    saveTenant(preferencesBody),
    { lowStockDays: '9' },
    { expiryDays: '60' },
  ),
  'the loyalty program': page(async () => [await fetchLoyalty()], saveLoyalty, { minRedeem: '50' }, { enabled: false }),
};

/** What only a server has. */
const SERVER_PAGES = {
  ...PAGES,
  'a branch': page(
    async () => (await fetchBranchOptions()).map(branchDraft),
    saveBranch,
    { phone: '0917', isActive: false },
    { name: 'Davao City' },
  ),
  'a product of a branch': page(
    async () => (await fetchBranchProducts({ page: 1, search: 'soap' })).rows.map(branchProductDraft),
    updateBranchProduct,
    { price: '45' },
    { notes: 'Rent' },
  ),
  'the branches of a user': page(
    async () => (await fetchUsers('Ben', 1)).rows.map(userDraft),
    saveUser,
    { branchIds: ['cebu'] },
    { branchIds: ['main', 'davao'] },
    { branchIds: ['cebu', 'davao'] },
  ),
};

async function fill({ db }: Pick<Shop, 'db'>): Promise<void> {
  await addProduct(db, 'soap', {
    selling_price: 5000,
    track_batches: 1,
    onHand: 5,
    purchase_pack_unit: 'box',
    purchase_pack_size: 12,
  });
  await addLot(db, 'A-1', 'soap', 5, { expiry_date: '2028-06-30' });
  await addCustomer(db, 'ana', { first_name: 'Ana', last_name: 'Cruz' });
  await createUser(db, { name: 'Ben', roleId: 'role_owner', method: 'pin', secret: '2222', actor: 'bootstrap' });
  await saveBankAccount({ ...NEW_ACCOUNT, bank: 'Island', account: 'Store' }, 'bank');
  await saveSupplier({ ...NEW_SUPPLIER, name: 'Mercury Drug' }, 'supplier');
  await saveCategory({ ...NEW_CATEGORY, name: 'Drinks' }, 'category');
  await savePriceLevel({ ...NEW_LEVEL, name: 'Dealer' }, 'level');
  await db.run("UPDATE price_levels SET id = 'pl_dealer' WHERE name = 'Dealer'");
  await api.post('/admin/roles', { name: 'Clerk', permission_ids: ['customers.read', 'orders.read'] });
}

test.each(Object.entries(PAGES))('on a device, nobody undoes what others did to %s', async (_, saveTwice) => {
  const shop = await openShop();
  await fill(shop);
  await saveTwice();
  await shop.close();
});

test.each(Object.entries(SERVER_PAGES))('on a server, nobody undoes what others did to %s', async (_, saveTwice) => {
  const shop = await openServerShop();
  await fill(shop);
  for (const name of ['Cebu', 'Davao']) await shop.api.post('/admin/branches', { name, is_active: true });
  await shop.db.run("UPDATE server_branches SET id = lower(name) WHERE name <> 'main' AND is_main = 0");
  await shop.db.run("INSERT INTO server_user_branches SELECT id, 'main' FROM users WHERE name = 'Ben'");
  await bulkAssignBranchProducts(['soap']);
  await saveTwice();
  shop.close();
});

test('nobody sends again what another person tried to save, or they themselves in a form that they closed', async () => {
  const shop = await openShop();
  const opened = (await fetchUnitRows()).map(unitDraft).at(-1);
  if (!opened) throw new Error('There are no units.');
  const lose = vi.spyOn(api, 'patch').mockRejectedValueOnce(LOST);
  useTerminalAuth.setState({ user: guest({ id: 'ana' }) });
  await expect(saveUnit({ ...opened, isActive: false, opened }, '')).rejects.toBe(LOST);
  // Whoever closes another form can still take that back in this one.
  giveUpChanges({ opened: { ...opened } });
  lose.mockRejectedValueOnce(LOST);
  await expect(saveUnit({ ...opened, opened }, '')).rejects.toBe(LOST);
  expect(lose).toHaveBeenLastCalledWith(expect.anything(), { is_active: true });
  const saveContent = async (content: string) => {
    await saveUnit({ ...opened, content, opened: { ...opened } }, '');
    expect(lose).toHaveBeenLastCalledWith(expect.anything(), { default_content_unit: content });
  };
  useTerminalAuth.setState({ user: guest({ id: 'ben' }) });
  await saveContent('pc');
  useTerminalAuth.setState({ user: guest({ id: 'ana' }) });
  giveUpChanges({ opened });
  await saveContent('box');
  lose.mockRestore();
  useTerminalAuth.setState({ user: null });
  await shop.close();
});
