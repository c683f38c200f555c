import type { CustomerSummary } from '@/client/customers/customers';
import type { OrderInput } from '@/client/orders/newOrder';
import type { FormIssue } from '@/kit/form/FormIssues';
import { DAY, phDayKey } from '@/rules/businessTime';
import { counted, peso } from '@/rules/fmt';
import { newId } from '@/rules/newId';
import { pesos } from '@/rules/money';
import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';
import { roundQty } from '@/rules/roundQty';

import {
  computeOrder,
  creditPreview,
  lineInput,
  lineProblems,
  needsBatch,
  newLine,
  quantityOf,
  type OrderEntryLine,
  type OrderLevels,
} from './orderLine';

/** An order while it is entered. */
export interface OrderEntry {
  /** What it is sent under, however often: the backend records it once. */
  key: string;
  customer: CustomerSummary | null;
  /** Business days, or empty. */
  orderDate: string;
  deliverBy: string;
  notes: string;
  lines: readonly OrderEntryLine[];
}

/** What was just added, and the line that shows it. */
export interface Flash {
  text: string;
  key: string | null;
}

export function blankOrder(customer: CustomerSummary | null): OrderEntry {
  return { key: newId(), customer, orderDate: phDayKey(Date.now()), deliverBy: '', notes: '', lines: [] };
}

/** One more of a product that is there already, unless its lot or variant is to be chosen: that needs a line of its own. */
export function withProduct(
  lines: readonly OrderEntryLine[],
  product: PosCatalogProduct,
  today: string,
): { lines: readonly OrderEntryLine[]; flash: Flash } {
  const merges = !product.has_variants && !needsBatch({ product, variant: null });
  const index = merges
    ? lines.findIndex((line) => line.product.id === product.id && line.uom === 'base' && quantityOf(line) !== null)
    : -1;
  const same = lines[index];
  if (same) {
    const more = { ...same, qty: String(roundQty((quantityOf(same) ?? 0) + 1)) };
    const changed = lines.map((line) => (line === same ? more : line));
    return { lines: changed, flash: { text: `Added 1 more to line ${index + 1}`, key: same.key } };
  }
  const line = newLine(product, newId(), today);
  const name = product.name.split(' ').slice(0, 2).join(' ');
  return { lines: [...lines, line], flash: { text: `${name} added`, key: line.key } };
}

/** What the order comes to. Money is in pesos. */
export function orderFigures(lines: readonly OrderEntryLine[], levels: OrderLevels) {
  const { lines: computed, total } = computeOrder(lines, levels);
  const sum = (of: (line: (typeof computed)[number]) => number) =>
    pesos(computed.reduce((all, line) => all + of(line), 0));
  return {
    subtotal: sum(({ gross }) => gross),
    discounts: sum(({ lineDiscountAmount }) => lineDiscountAmount),
    total: pesos(total),
  };
}

/** Days from the order to its delivery; null where one of them is open. */
export function deliveryDays({ orderDate, deliverBy }: Pick<OrderEntry, 'orderDate' | 'deliverBy'>): number | null {
  if (orderDate === '' || deliverBy === '') return null;
  return Math.round((Date.parse(deliverBy) - Date.parse(orderDate)) / DAY);
}

export function deliveryText(entry: Pick<OrderEntry, 'orderDate' | 'deliverBy'>): string {
  const days = deliveryDays(entry);
  if (entry.deliverBy === '') return 'No target date';
  if (days === null) return '';
  return days === 0 ? 'Same-day delivery' : `In ${counted(days, 'day')}`;
}

export interface OrderCheck {
  /** What stands over the buttons. What is only missing waits for a try to save. */
  issues: FormIssue[];
  /** The order can be held, or sold. */
  canDraft: boolean;
  canComplete: boolean;
}

/** A draft may wait for what only keeps an order from being sold: credit. */
export function checkOrder(entry: OrderEntry, total: number, tried: boolean): OrderCheck {
  const { customer, lines } = entry;
  const credit = customer && creditPreview(customer.creditLimit, customer.balance, total);
  const wrong = lines.filter((line) => lineProblems(line).length > 0).length;
  const isEarly = (deliveryDays(entry) ?? 0) < 0;
  const unsold = [
    credit?.over && `Over credit limit by ${peso(-credit.after)}`,
    (customer?.creditHold || customer?.isBlocked) && 'Customer is on credit hold',
  ];
  const missing = [!customer && 'Choose a customer', lines.length === 0 && 'Add at least one item'];
  const faults = [
    wrong > 0 && `${counted(wrong, 'line needs', 'lines need')} attention`,
    isEarly && 'Delivery is before the order date',
  ];
  const canDraft = [...missing, ...faults].every((text) => !text);
  return {
    issues: [...unsold, ...(tried ? missing : []), ...faults].flatMap((text) => (text ? { text, danger: true } : [])),
    canDraft,
    canComplete: canDraft && unsold.every((text) => !text),
  };
}

/** Of an order that can be saved. */
export function orderInput(entry: OrderEntry, levels: OrderLevels): OrderInput {
  const { customer, orderDate, deliverBy, notes, lines } = entry;
  return {
    customerId: customer?.id ?? '',
    lines: lines.map((line) => lineInput(line, levels)),
    orderDate: orderDate || null,
    expectedDeliveryDate: deliverBy || null,
    notes,
  };
}
