import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { DONE } from '@/client/http/promised';
import type { Pesos } from '@/rules/money';
import { personName } from '@/rules/personName';
import type { OrderReturn, ReturnHistory as Returned } from '@/rules/records/ReturnRecord';
import { nameOf, num, record, rows, str, text, type Untrusted } from '@/rules/wire';

/** The returns of one order or register sale, the newest first. */
export interface ReturnHistory {
  rows: ReturnEntry[];
  count: number;
  value: Pesos;
}

export interface ReturnEntry {
  id: string;
  /** "Return" until a manager has approved it. */
  no: string;
  approval: string;
  reason: string | null;
  total: Pesos;
  creditAction: string | null;
  createdAt: string | null;
  items: { name: string; qty: number; value: Pesos }[];
  approvedBy: string | null;
}

type Returns = Returned<OrderReturn>;

export async function fetchOrderReturns(orderId: string): Promise<ReturnHistory> {
  return mapReturns((await api.get<unknown>(EP.ORDERS.RETURNS(orderId))).data);
}

export async function fetchPosReturns(saleId: string): Promise<ReturnHistory> {
  return mapReturns((await api.get<unknown>(EP.POS.RETURNS(saleId))).data);
}

export async function approveOrderReturn(orderId: string, returnId: string): Promise<void> {
  await api.patch(EP.ORDERS.RETURN_APPROVE(orderId, returnId), {}, DONE);
}

export async function rejectOrderReturn(orderId: string, returnId: string, reason: string): Promise<void> {
  await api.patch(EP.ORDERS.RETURN_REJECT(orderId, returnId), { rejection_reason: reason.trim() });
}

export function mapReturns(reply: unknown): ReturnHistory {
  const { data, summary: sums } = record<Returns>(reply);
  const returns = rows(data).map(mapReturn);
  const summary = record(sums);
  return {
    rows: returns,
    count: num(summary.return_count) || returns.length,
    value: num(summary.total_returned_value),
  };
}

function mapReturn(wire: Untrusted<OrderReturn>): ReturnEntry {
  return {
    id: text(wire.id),
    no: str(wire.return_no) ?? 'Return',
    approval: str(wire.approval_status) ?? 'approved',
    reason: str(wire.reason),
    total: num(wire.total_return_value),
    creditAction: str(wire.credit_action),
    createdAt: str(wire.requested_at) ?? str(wire.created_at),
    items: rows(wire.items).map((item) => ({
      name: str(item.product_name) ?? nameOf(item.product) ?? 'Item',
      qty: num(item.quantity_returned),
      value: num(item.return_value),
    })),
    approvedBy: personName(wire.approved_by),
  };
}
