/*
 * Loads the discount types of a shop, prepares them for a form and builds the body that saves
 * them. A record is first narrowed to the known kinds and scopes, then turned into a draft in
 * which the value is text. What goes back depends on the draft: a PhilHealth type sends only a few
 * fields, and the code and kind go out with a new type alone. An empty list of modules and a null
 * on the wire mean the same thing, everywhere.
 */
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf } from '@/client/http/putChanges';
import { amountOf } from '@/rules/amountOf';
import { currencySymbol } from '@/rules/displayPrefs';
import type { DiscountTypeRecord } from '@/rules/records/DiscountTypeRecord';
import { num, pageOf, record, str, text, withBlanks } from '@/rules/wire';

/**
 * Decides how `value` is read: 20 is either 20 percent or 20 pesos.
 */
export type DiscountKind = 'percentage' | 'fixed_amount';
export type DiscountScope = 'transaction' | 'line_item';

/** The parts of the business that a discount may be limited to. */
export const DISCOUNT_MODULES = ['abc', 'pos', 'pharmacy'] as const;

export interface DiscountTypeRow {
  id: string;
  name: string;
  code: string;
  type: DiscountKind;
  /** A percentage, or pesos. */
  value: number;
  /**
   * The backend's own wording if it sent one, else built from the value and its kind.
   */
  valueDisplay: string;
  /**
   * While this is off, `discountBody` sends null for the label and the hint, whatever the form
   * still holds.
   */
  requiresId: boolean;
  /** What the ID is called, and the hint in its empty field. */
  idLabel: string | null;
  idPlaceholder: string | null;
  /** The law sets most of its fields. */
  isPhilhealth: boolean;
  /** Where it is offered. An empty list means everywhere. */
  modules: string[];
  appliesTo: DiscountScope;
  requiresApproval: boolean;
  requiresVatExemption: boolean;
  isActive: boolean;
  /** Every shop has it, so it can't be deleted. */
  isSystem: boolean;
  sortOrder: number;
  description: string | null;
}

/** A discount type as its form holds it. */
export interface DiscountDraft {
  /** Undefined for a new type. */
  id?: string;
  name: string;
  code: string;
  type: DiscountKind;
  /**
   * Text as typed, so that the field can be empty; `amountOf` reads it on saving.
   */
  value: string;
  description: string;
  appliesTo: DiscountScope;
  requiresId: boolean;
  idLabel: string;
  idPlaceholder: string;
  requiresApproval: boolean;
  requiresVatExemption: boolean;
  modules: readonly string[];
  isActive: boolean;
  philhealth: boolean;
}

export const NEW_DISCOUNT: DiscountDraft = {
  name: '',
  code: '',
  type: 'percentage',
  value: '',
  description: '',
  appliesTo: 'transaction',
  requiresId: false,
  idLabel: '',
  idPlaceholder: '',
  requiresApproval: false,
  requiresVatExemption: false,
  modules: [],
  isActive: true,
  philhealth: false,
};

export async function fetchDiscountTypes(): Promise<DiscountTypeRow[]> {
  return pageOf((await api.get<unknown>(EP.ADMIN.DISCOUNT_TYPES)).data, mapDiscountType).rows;
}

/**
 * The body leaves out fields for some types, and by the usual meaning of PATCH a field that is
 * left out keeps its stored value.
 */
export const saveDiscountType = saverOf(EP.ADMIN.DISCOUNT_TYPES, EP.ADMIN.DISCOUNT_TYPE, discountBody, {
  method: 'patch',
});

/**
 * A missing or unknown kind falls back to a percentage and an unknown scope to the whole
 * transaction. Without a text from the backend, a percentage of 20 shows as "20%" and a fixed
 * amount of 50 as the currency symbol followed by 50.
 */
export function mapDiscountType(wire: unknown): DiscountTypeRow {
  const discount = record<DiscountTypeRecord>(wire);
  const type = discount.type === 'fixed_amount' ? 'fixed_amount' : 'percentage';
  const value = num(discount.value);
  return {
    id: text(discount.id),
    name: text(discount.name),
    code: text(discount.code),
    type,
    value,
    valueDisplay: str(discount.value_display) ?? (type === 'percentage' ? `${value}%` : `${currencySymbol()}${value}`),
    requiresId: Boolean(discount.requires_id),
    idLabel: str(discount.id_label),
    idPlaceholder: str(discount.id_placeholder),
    isPhilhealth: Boolean(discount.is_philhealth),
    modules: Array.isArray(discount.modules_visibility) ? discount.modules_visibility.map(text) : [],
    appliesTo: discount.applies_to === 'line_item' ? 'line_item' : 'transaction',
    requiresApproval: Boolean(discount.requires_approval),
    requiresVatExemption: Boolean(discount.requires_vat_exemption),
    isActive: discount.is_active !== false,
    isSystem: Boolean(discount.is_system),
    sortOrder: num(discount.sort_order),
    description: str(discount.description),
  };
}

export function discountDraft(row: DiscountTypeRow): DiscountDraft {
  // `value` has to come after the spread, which would otherwise put the row's number where the
  // form expects text. The PhilHealth flag has another name in the draft, so it is copied by hand.
  return { ...withBlanks(row), value: String(row.value), philhealth: row.isPhilhealth };
}

/** The code and the kind are only sent once, because they never change. */
export function discountBody(draft: DiscountDraft) {
  const { id, requiresId, modules } = draft;
  // Spreading `false` adds nothing, which is how the two conditional groups drop out. An existing
  // PhilHealth type thus sends just name, value, description and active state; a new one adds code
  // and type. With `requiresId` off, `false || null` gives null for the label and the hint, which
  // clears what was stored.
  return {
    name: draft.name.trim(),
    value: amountOf(draft.value),
    description: draft.description.trim() || null,
    is_active: draft.isActive,
    ...(!draft.philhealth && {
      requires_id: requiresId,
      id_label: (requiresId && draft.idLabel.trim()) || null,
      id_placeholder: (requiresId && draft.idPlaceholder.trim()) || null,
      modules_visibility: modules.length === 0 ? null : modules,
      applies_to: draft.appliesTo,
      requires_approval: draft.requiresApproval,
      requires_vat_exemption: draft.requiresVatExemption,
    }),
    ...(id === undefined && { code: draft.code.trim(), type: draft.type }),
  };
}
