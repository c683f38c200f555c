import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf } from '@/client/http/putChanges';
import type { PAYMENT_METHOD_TYPES } from '@/rules/paymentMethodTypes';
import type { PaymentMethodRecord } from '@/rules/records/SettingsRecords';
import { bool, num, pageOf, record, text } from '@/rules/wire';

export interface PaymentMethodRow {
  id: string;
  name: string;
  /** One of `PAYMENT_METHOD_TYPES`, or a server's own word. */
  type: string;
  isActive: boolean;
  /** Every shop has it: it can be neither deleted nor turned into another type. */
  isSystem: boolean;
  sortOrder: number;
}

/** A payment method as its form holds it. */
export interface MethodDraft {
  /** Undefined for a new method. */
  id?: string;
  name: string;
  type: string;
  sortOrder: string;
  isActive: boolean;
  isSystem: boolean;
}

export const NEW_METHOD: MethodDraft = {
  name: '',
  type: 'cash' satisfies (typeof PAYMENT_METHOD_TYPES)[number],
  sortOrder: '0',
  isActive: true,
  isSystem: false,
};

/** In the shop's order, including those that are switched off. */
export async function fetchPaymentMethodRows(): Promise<PaymentMethodRow[]> {
  return pageOf((await api.get<unknown>(EP.ADMIN.PAYMENT_METHODS)).data, mapPaymentMethod).rows;
}

export const savePaymentMethod = saverOf(EP.ADMIN.PAYMENT_METHODS, EP.ADMIN.PAYMENT_METHOD, methodBody, {
  read: async ({ id }) => (await fetchPaymentMethodRows()).map(methodDraft).find((method) => method.id === id),
});

export function mapPaymentMethod(wire: unknown): PaymentMethodRow {
  const method = record<PaymentMethodRecord>(wire);
  return {
    id: text(method.id),
    name: text(method.name),
    type: text(method.type) || 'other',
    isActive: bool(method.is_active, true),
    isSystem: Boolean(method.is_system),
    sortOrder: num(method.sort_order),
  };
}

export function methodDraft({ sortOrder, ...method }: PaymentMethodRow): MethodDraft {
  return { ...method, sortOrder: String(sortOrder) };
}

export function methodBody({ name, type, isActive, sortOrder }: MethodDraft) {
  return { name: name.trim(), type, is_active: isActive, sort_order: Number(sortOrder) };
}
