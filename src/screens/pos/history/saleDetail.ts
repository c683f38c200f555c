import type { DrawerModel, DrawerTotal } from '@/kit/drawer/DrawerModel';
import { readReceipt, txnCustomerName, txnDiscountCaption } from '@/printing/readReceipt';
import { fmt, peso } from '@/rules/fmt';
import { pesos } from '@/rules/money';
import type { PosTransaction, PosTransactionItem } from '@/rules/records/PosTransaction';

import { isVoided } from './historyRows';

export const SALE_TITLE = 'Transaction Details';

/** The drawer's content for a sale, without the actions. */
export function saleDetail(sale: PosTransaction): DrawerModel {
  const cashier = nameOf(sale.cashier);
  const { lines } = readReceipt(sale);
  const deciders = [
    { k: 'Discount approved by', v: nameOf(sale.discount_approver) },
    {
      k: sale.void_status === 'rejected' ? 'Void rejected by' : 'Void approved by',
      v: sale.void_status === 'pending' ? '' : nameOf(sale.void_authorized_by),
    },
  ].filter(({ v }) => v !== '');
  return {
    title: SALE_TITLE,
    ref: sale.transaction_no || 'POS sale',
    date: fmt.dateTime(sale.transacted_at),
    createdBy: cashier && `Created by ${cashier}`,
    badges: [stateBadge(sale), { label: 'POS', tone: 'neutral' }],
    customer: txnCustomerName(sale) || 'Walk-in',
    branch: sale.branch?.name,
    items: (sale.items ?? []).map((item, index) => ({
      key: item.id,
      name: joined(item.product_name, item.variant_name),
      batch: lotOf(item),
      qtyPrice: `${[fmt.qty(item.quantity), item.unit].filter(Boolean).join(' ')} × ${fmt.money(item.unit_price)}`,
      // As on the receipt. The backend's own figure includes a share of the discount that is shown below.
      total: fmt.money(pesos((lines[index]?.gross ?? 0) - (lines[index]?.discount ?? 0))),
    })),
    totals: totalsOf(sale),
    sections: deciders.length > 0 ? [{ rows: deciders }] : [],
    note: noteOf(sale),
  };
}

/** The available action on a void, as the button says it. */
export function voidAction(sale: PosTransaction, mayVoid: boolean): 'Request Void' | 'Authorize void' | null {
  if (!mayVoid || sale.status !== 'completed') return null;
  if (sale.void_status === 'pending') return 'Authorize void';
  return sale.return_status === null ? 'Request Void' : null;
}

/** Some of it can still be returned. */
export function canReturn(sale: PosTransaction): boolean {
  return sale.status === 'completed' && sale.void_status !== 'pending' && sale.return_status !== 'fully_returned';
}

function stateBadge(sale: PosTransaction): DrawerModel['badges'][number] {
  if (isVoided(sale)) return { label: 'Voided', tone: 'red' };
  if (sale.void_status === 'pending') return { label: 'Void pending', tone: 'amber' };
  return { label: 'Paid', tone: 'green' };
}

function totalsOf(sale: PosTransaction): DrawerTotal[] {
  const { discount_amount: discount, tax_amount: tax, change_given: change } = sale;
  return [
    { k: 'Subtotal', v: peso(sale.subtotal) },
    ...(discount > 0 ? [{ k: txnDiscountCaption(sale), v: `-${peso(discount)}`, tone: 'danger' as const }] : []),
    ...(tax > 0 ? [{ k: 'Tax', v: peso(tax) }] : []),
    { k: 'Total', v: peso(sale.total_amount), big: true, divider: true, tone: 'ok' },
    ...sale.payments.map(({ payment_method: method, reference_no: reference, amount }) => ({
      k: joined(method.name || 'Payment', reference),
      v: peso(amount),
    })),
    ...(change > 0 ? [{ k: 'Change', v: peso(change) }] : []),
  ];
}

function noteOf({ void_reason: reason, void_status: status }: PosTransaction): DrawerModel['note'] {
  if (reason) return { text: `Void reason: ${reason}`, tone: 'red' };
  return status === 'pending' ? { text: 'A void request is awaiting approval.', tone: 'amber' } : undefined;
}

function lotOf({ lot_number: lot, expiry_date: expiry }: PosTransactionItem): string {
  return [lot && `Lot ${lot}`, expiry && `Exp ${fmt.dateShort(expiry)}`].filter(Boolean).join('  ·  ');
}

function joined(...texts: (string | null)[]): string {
  return texts.filter(Boolean).join(' · ');
}

function nameOf(person: { first_name: string; last_name: string } | null): string {
  return person ? [person.first_name, person.last_name].filter(Boolean).join(' ') : '';
}
