import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { currencySymbol } from '@/rules/displayPrefs';
import { pesos } from '@/rules/money';
import { newId } from '@/rules/newId';
import type { DiscountRule } from '@/rules/saleCalculator';

export interface DiscountTypeRow {
  id: string;
  name: string;
  code: string | null;
  type: 'percentage' | 'fixed_amount';
  /** A percentage, or centavos for a fixed amount. */
  value: number;
  requires_id: number;
  requires_vat_exemption: number;
  applies_to: string;
  is_active: number;
  sort_order: number;
  description: string | null;
  id_label: string | null;
  id_placeholder: string | null;
  requires_approval: number;
  /** A JSON list of module names. Without one, the discount is offered everywhere. */
  modules_visibility: string | null;
  is_system: number;
  /** Null for a seeded discount type that nobody has changed yet. */
  updated_at: string | null;
}

/** The defaults of a new discount type. */
export const PLAIN_DISCOUNT: Omit<DiscountTypeRow, 'id' | 'name' | 'type' | 'value'> = {
  code: null,
  requires_id: 0,
  requires_vat_exemption: 0,
  applies_to: 'transaction',
  is_active: 1,
  sort_order: 0,
  description: null,
  id_label: null,
  id_placeholder: null,
  requires_approval: 0,
  modules_visibility: null,
  is_system: 0,
  updated_at: null,
};

/** What sales and orders need to apply a discount. */
export interface SaleDiscount extends DiscountRule {
  id: string;
  name: string;
  code: string | null;
  requiresId: boolean;
  appliesTo: 'transaction' | 'line_item';
  isActive: boolean;
  sortOrder: number;
}

export async function listDiscountRows(db: AppDbTx): Promise<DiscountTypeRow[]> {
  return db.all(
    `SELECT id, name, code, type, value, requires_id, requires_vat_exemption, applies_to, is_active, sort_order,
      description, id_label, id_placeholder, requires_approval, modules_visibility, is_system, updated_at
    FROM discount_types
    ORDER BY applies_to, sort_order, name`,
  );
}

export async function createDiscountTypeTx(
  tx: AppDbTx,
  discount: Pick<DiscountTypeRow, 'name' | 'type' | 'value'> & Partial<DiscountTypeRow>,
): Promise<DiscountTypeRow> {
  const row = { ...PLAIN_DISCOUNT, id: newId(), ...discount, updated_at: new Date().toISOString() };
  await insertRow(tx, 'discount_types', { ...row });
  return row;
}

/** All discount types, including those that are switched off. */
export async function listAllDiscountTypes(db: AppDbTx): Promise<SaleDiscount[]> {
  return (await listDiscountRows(db)).map((row) => ({
    id: row.id,
    name: row.name,
    code: row.code,
    type: row.type,
    value: row.value,
    requiresId: row.requires_id === 1,
    requiresVatExemption: removesVat(row),
    appliesTo: row.applies_to === 'line_item' ? 'line_item' : 'transaction',
    isActive: isUsable(row),
    sortOrder: row.sort_order,
  }));
}

/** Only a percentage can remove VAT. */
export function removesVat(discount: Pick<DiscountTypeRow, 'type' | 'requires_vat_exemption'>): boolean {
  return discount.requires_vat_exemption === 1 && discount.type === 'percentage';
}

/** A fixed amount that should remove VAT counts as switched off. */
export function isUsable(discount: DiscountTypeRow): boolean {
  return discount.is_active === 1 && (discount.requires_vat_exemption === 0 || removesVat(discount));
}

/** The modules that offer the discount, or null if it names none. */
function moduleList({ modules_visibility: json }: DiscountTypeRow): string[] | null {
  if (!json) return null;
  try {
    const modules: unknown = JSON.parse(json);
    return Array.isArray(modules) ? modules.map(String) : null;
  } catch {
    return null;
  }
}

export function visibleIn(discount: DiscountTypeRow, module: string): boolean {
  const modules = moduleList(discount) ?? [];
  return modules.length === 0 || modules.includes(module);
}

/** The discount type in the form that the settings screen and the register receive. */
export function discountRecord(discount: DiscountTypeRow) {
  const isAmount = discount.type === 'fixed_amount';
  const value = isAmount ? pesos(discount.value) : discount.value;
  return {
    id: discount.id,
    name: discount.name,
    code: discount.code,
    type: discount.type,
    value,
    value_display: isAmount ? `${currencySymbol()}${value}` : `${value}%`,
    requires_id: discount.requires_id === 1,
    id_label: discount.id_label,
    id_placeholder: discount.id_placeholder,
    is_philhealth: false,
    modules_visibility: moduleList(discount) ?? ['pos'],
    applies_to: discount.applies_to,
    requires_approval: discount.requires_approval === 1,
    requires_vat_exemption: discount.requires_vat_exemption === 1,
    is_active: discount.is_active === 1,
    is_system: discount.is_system === 1,
    sort_order: discount.sort_order,
    description: discount.description,
  };
}
