import type { CustomerSummary } from '@/client/customers/customers';
import type { OrderInput } from '@/client/orders/newOrder';
import type { FormIssue } from '@/kit/form/FormIssues';
import { DAY, isValidDayKey, phDayKey } from '@/rules/businessTime';
import { isNoDate } from '@/rules/dateDigits';
import { counted, peso } from '@/rules/fmt';
import { newId } from '@/rules/newId';
import { pesos, pesosToCentavos } from '@/rules/money';
import { readNumber } from '@/rules/readNumber';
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
  customer: CustomerSummary | null;
  /** Business days, or empty. */
  orderDate: string;
  deliverBy: string;
  notes: string;
  /** What the delivery costs, as it was typed. Only a server charges it. */
  shipping: string;
  /** Where a server ships from, or empty for the branch's own choice. */
  warehouseId: string;
  lines: readonly OrderEntryLine[];
}

/** What was just added, and the line that shows it. */
export interface Flash {
  text: string;
  uid: string | null;
}

export function blankOrder(customer: CustomerSummary | null): OrderEntry {
  return {
    customer,
    orderDate: phDayKey(Date.now()),
    deliverBy: '',
    notes: '',
    shipping: '',
    warehouseId: '',
    lines: [],
  };
}

/**
 * One more of a product that is there already, unless its lot or variant is to be chosen: that needs a line of its own.
 */
export function withProduct(
  lines: readonly OrderEntryLine[],
  product: PosCatalogProduct,
  today: string,
): { lines: readonly OrderEntryLine[]; flash: Flash } {
  const merges = !product.has_variants && !needsBatch({ product, variant: null });
  const index = merges
    ? lines.findIndex(
        (line) =>
          line.product.id === product.id && line.batch === null && line.uom === 'base' && quantityOf(line) !== null,
      )
    : -1;
  const same = lines[index];
  if (same) {
    // Goods may have come in since. The line keeps its prices.
    const now = { ...same.product, total_stock: product.total_stock };
    const more = { ...same, product: now, qty: String(roundQty((quantityOf(same) ?? 0) + 1)) };
    const changed = lines.map((line) => (line === same ? more : line));
    return { lines: changed, flash: { text: `Added 1 more to line ${index + 1}`, uid: same.uid } };
  }
  const line = newLine(product, newId(), today);
  return { lines: [...lines, line], flash: { text: `${product.name} added`, uid: line.uid } };
}

/** What the order comes to. Money is in pesos. */
export function orderFigures({ lines, shipping: typed }: Pick<OrderEntry, 'lines' | 'shipping'>, levels: OrderLevels) {
  const { lines: computed, total } = computeOrder(lines, levels);
  const sum = (of: (line: (typeof computed)[number]) => number) =>
    pesos(computed.reduce((all, line) => all + of(line), 0));
  const shipping = shippingOf(typed) ?? 0;
  return {
    subtotal: sum(({ gross }) => gross),
    discounts: sum(({ lineDiscountAmount }) => lineDiscountAmount),
    shipping,
    total: pesos(total + pesosToCentavos(shipping)),
  };
}

/** In pesos, or null where it can't be read. */
function shippingOf(typed: string): number | null {
  const shipping = readNumber(typed, 0);
  return shipping === 'unreadable' || shipping < 0 ? null : shipping;
}

/** Days from the order to its delivery; null where one of them is open or no date. */
export function deliveryDays({ orderDate, deliverBy }: Pick<OrderEntry, 'orderDate' | 'deliverBy'>): number | null {
  if (!isValidDayKey(orderDate) || !isValidDayKey(deliverBy)) return null;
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

interface OrderMoment {
  /** A save was tried. */
  tried: boolean;
  /** The server can be reached. */
  online: boolean;
  today?: string;
}

/** A draft may wait for what only keeps an order from being sold: credit. */
export function checkOrder(entry: OrderEntry, total: number, { tried, online, today }: OrderMoment): OrderCheck {
  const { customer, lines } = entry;
  const credit = customer && creditPreview(customer.creditLimit, customer.balance, total);
  const wrong = lines.filter((line) => lineProblems(line, today).length > 0).length;
  const isEarly = (deliveryDays(entry) ?? 0) < 0;
  const unsold = [
    credit?.over && `Over credit limit by ${peso(-credit.after)}`,
    (customer?.creditHold || customer?.isBlocked) && 'Customer is on credit hold',
  ];
  const missing = [
    !customer && 'Choose a customer',
    lines.length === 0 && 'Add at least one item',
    isNoDate(entry.orderDate) && 'Order date is not a valid date',
    isNoDate(entry.deliverBy) && 'Deliver by is not a valid date',
  ];
  const faults = [
    wrong > 0 && `${counted(wrong, 'line needs', 'lines need')} attention`,
    isEarly && 'Delivery is before the order date',
    shippingOf(entry.shipping) === null && 'Enter shipping as an amount',
  ];
  const canDraft = online && [...missing, ...faults].every((text) => !text);
  return {
    issues: [...unsold, ...(tried ? missing : []), ...faults].flatMap((text) => (text ? { text, danger: true } : [])),
    canDraft,
    canComplete: canDraft && unsold.every((text) => !text),
  };
}

/** Of an order that can be saved. */
export function orderInput(entry: OrderEntry, levels: OrderLevels): OrderInput {
  const { customer, orderDate, deliverBy, notes, shipping, warehouseId, lines } = entry;
  return {
    customerId: customer?.id ?? '',
    lines: lines.map((line) => lineInput(line, levels)),
    orderDate: orderDate || null,
    expectedDeliveryDate: deliverBy || null,
    notes,
    shippingAmount: shippingOf(shipping) ?? 0,
    warehouseId: warehouseId || null,
  };
}
