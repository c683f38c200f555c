import { expect } from 'vitest';

import type { PosSaleRequest } from '@/client/register/sales';
import type { PosSession, PosSessionSummary } from '@/rules/records/PosSession';
import type { PosTransaction } from '@/rules/records/PosTransaction';

import type { Shop } from './shop';

type Till = Pick<Shop, 'api'>;

/** Opens a shift with this much cash in the drawer, and returns its id. */
export async function openShift({ api }: Till, openingCash = 0): Promise<string> {
  const { data } = await api.post<{ id: string }>('/pos/sessions/open', {
    terminal_id: 'local-terminal',
    opening_cash: openingCash,
  });
  return data.id;
}

export async function closeShift({ api }: Till, shift: string, countedCash = 0) {
  const { data } = await api.patch<{ data: PosSession; summary: PosSessionSummary }>(`/pos/sessions/${shift}/close`, {
    closing_cash: countedCash,
  });
  return data;
}

/** Makes a sale at the register, with a key for its request if one is given. */
export async function sell(
  { api }: Till,
  shift: string,
  sale: { items?: object[]; payments?: object[]; [field: string]: unknown },
  key?: string,
): Promise<PosTransaction> {
  const headers = key === undefined ? {} : { 'Idempotency-Key': key };
  const body = { session_id: shift, ...sale };
  const { data, status } = await api.post<PosTransaction>('/pos/transactions', body, { headers });
  expect(status).toBe(201);
  return data;
}

/** A sale of one product as a register keeps it for its server: paid in cash on Monday morning. */
export function offlineSale(
  shift: string,
  sold: { productId: string; quantity: number; price: number; sellUom?: 'base' | 'pack' },
): PosSaleRequest {
  const { productId, quantity, price, sellUom = 'base' } = sold;
  return {
    session_id: shift,
    price_snapshot_id: null,
    offline: true,
    transacted_at: '2026-03-02T00:30:00.000Z',
    customer_name: null,
    discount_type_id: null,
    discount_id_number: null,
    discount_approved_by: null,
    items: [
      {
        product_id: productId,
        variant_id: null,
        product_batch_id: null,
        quantity,
        sell_uom: sellUom,
        unit_price: price,
        price_level_id: null,
        discount_amount: 0,
        discount_type_id: null,
        discount_id_number: null,
        is_vat_inclusive: true,
      },
    ],
    payments: [{ payment_method_id: 'pm_cash', amount: quantity * price, reference_no: null }],
  };
}

/** Pesos by payment method, in the form of a sale's payments. */
export function tenders(amounts: Record<string, number>): object[] {
  return Object.entries(amounts).map(([method, amount]) => ({ payment_method_id: method, amount }));
}
