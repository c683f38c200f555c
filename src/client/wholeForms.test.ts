import { expect, onTestFinished, test } from 'vitest';

import { accountDraft, fetchBankAccounts, NEW_ACCOUNT, saveBankAccount } from '@/client/admin/bankAccounts';
import { discountDraft, fetchDiscountTypes, NEW_DISCOUNT, saveDiscountType } from '@/client/admin/discountTypes';
import { fetchPaymentMethodRows, methodDraft, NEW_METHOD, savePaymentMethod } from '@/client/admin/paymentMethods';
import { fetchUnitRows, NEW_UNIT, saveUnit, unitDraft } from '@/client/admin/units';
import { fetchSupplierList, NEW_SUPPLIER, saveSupplier, supplierDraft } from '@/client/inventory/suppliers';
import { categoryDraft, fetchCategories, NEW_CATEGORY, saveCategory } from '@/client/products/categories';
import { fetchPriceLevels, levelDraft, NEW_LEVEL, savePriceLevel } from '@/client/products/priceLevels';
import { openShop } from '@/testing/shop';

/** Saves a new record with something in every field that a form has, also in those that are added later. */
function form<Draft extends object>(
  blank: Draft,
  save: (draft: Draft, key: string) => Promise<unknown>,
  read: () => Promise<readonly Draft[]>,
  given: Partial<Draft> = {},
) {
  return async () => {
    const draft = { ...blank, ...Object.fromEntries(Object.entries(blank).map(fill)), ...given };
    await save(draft, 'new');
    expect(await read()).toContainEqual(expect.objectContaining<object>(draft));
  };
}

/** Something else than the form begins with. */
function fill([field, value]: [string, unknown]): [string, unknown] {
  if (typeof value === 'boolean') return [field, !value];
  return [field, value === '' ? field : value === '0' ? '7' : value];
}

test.each(
  Object.entries({
    'a supplier': form(
      NEW_SUPPLIER,
      saveSupplier,
      async () => (await fetchSupplierList(1, '')).rows.map(supplierDraft),
      { email: 'ana@shop.example' },
    ),
    'a bank account': form(NEW_ACCOUNT, saveBankAccount, async () => (await fetchBankAccounts()).map(accountDraft)),
    'a category': form(NEW_CATEGORY, saveCategory, async () => (await fetchCategories()).map(categoryDraft), {
      parentId: '',
    }),
    'a price level': form(NEW_LEVEL, savePriceLevel, async () => (await fetchPriceLevels()).map(levelDraft), {
      markup: '12',
      isActive: true,
    }),
    'a unit': form(NEW_UNIT, saveUnit, async () => (await fetchUnitRows()).map(unitDraft), { locked: false }),
    'a payment method': form(
      NEW_METHOD,
      savePaymentMethod,
      async () => (await fetchPaymentMethodRows()).map(methodDraft),
      { isSystem: false },
    ),
    'a discount type': form(
      NEW_DISCOUNT,
      saveDiscountType,
      async () => (await fetchDiscountTypes()).map(discountDraft),
      { value: '5', modules: ['pos'], philhealth: false },
    ),
  }),
)('every field of %s is stored', async (_, save) => {
  const shop = await openShop();
  onTestFinished(() => shop.close());
  await save();
});
