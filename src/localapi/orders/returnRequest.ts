import { assertCan, type Actor } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { trimmed } from '@/localapi/core/params';
import { invalid } from '@/localapi/core/replies';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { PERMISSIONS } from '@/rules/permissions';
import { roundQty } from '@/rules/roundQty';
import { text } from '@/rules/wire';

const REASONS = [
  'wrong_item',
  'damaged',
  'defective',
  'expired',
  'excess_quantity',
  'changed_mind',
  'quality_issue',
  'other',
];

const SELLABLE = new Set(['good', 'opened']);
const CONDITIONS = new Set([...SELLABLE, 'damaged', 'expired']);

/** How the money of a returned order can be handled: the requested way, and the resulting one. */
const CREDIT_ACTIONS = new Map<string, CreditAction>([
  ['adjust_order', 'adjust_order'],
  ['adjust_invoice', 'adjust_order'],
  ['account_credit', 'adjust_order'],
  ['credit_note', 'credit_note'],
  ['refund', 'refund'],
  ['none', 'none'],
  ['replacement', 'none'],
]);

/** Taken off what is still due on the order, as a credit note, in cash, or not at all. */
export type CreditAction = 'adjust_order' | 'credit_note' | 'refund' | 'none';

const SHOWN_ACTIONS = new Map([
  ['adjust_order', 'account_credit'],
  ['adjust_invoice', 'account_credit'],
  ['account', 'account_credit'],
  ['cash', 'cash_refund'],
]);

/** Goods that somebody returns. */
export interface ReturnedItem {
  /** The line of the sale or order on which they were sold. */
  lineId: string;
  /** In the unit that was sold. */
  quantity: number;
  condition: string;
  /** 1 for goods that go back into stock to be sold again. */
  restock: 0 | 1;
}

/** Without a check of the quantities: a request hears of a missing reason first. */
export function readReturnedItems({ items: list }: JsonObject, idField: string): ReturnedItem[] {
  const items = Array.isArray(list) ? list.map((item) => (isObject(item) ? item : {})) : [];
  return someItems(items).map((item) =>
    checkCondition({
      lineId: trimmed(item[idField]) ?? '',
      quantity: numberFrom(item.quantity_returned) ?? 0,
      condition: text(item.condition),
      restock: item.is_restockable === true ? 1 : 0,
    }),
  );
}

/** Applies the checks of a requested return to one that is made by code. */
export function checkReturn<Goods extends { items: readonly ReturnedItem[]; reason: string; note: string | null }>(
  actor: Actor,
  goods: Goods,
): Goods {
  assertCan(actor, PERMISSIONS.returnsProcess, 'You can’t process returns.');
  const items = someItems(goods.items).map((item) => checkCondition(checkQuantity(item)));
  return { ...goods, items, reason: readReason(goods), note: trimmed(goods.note) };
}

function someItems<Item>(items: readonly Item[]): readonly Item[] {
  return items.length > 0 ? items : invalid('items', 'Pick at least one item to return.');
}

export function checkQuantity(item: ReturnedItem): ReturnedItem {
  const quantity = roundQty(item.quantity);
  if (!(quantity > 0)) invalid('items', 'Return quantities must be above zero.');
  return { ...item, quantity };
}

/** Only goods that can be sold again go back into stock. */
function checkCondition(item: ReturnedItem): ReturnedItem {
  const { condition, restock } = item;
  if (!CONDITIONS.has(condition)) invalid('items', 'Pick the condition of the returned goods.');
  return { ...item, restock: SELLABLE.has(condition) ? restock : 0 };
}

/** The reason as it is stored. */
export function readReason({ reason }: { reason?: unknown }): string {
  const stored = reason === 'customer_changed_mind' ? 'changed_mind' : reason;
  return REASONS.find((known) => known === stored) ?? invalid('reason', 'Pick a reason.');
}

/** The reason as the request names it. */
export function shownReason(stored: string): string {
  return stored === 'changed_mind' ? 'customer_changed_mind' : stored;
}

/** What was requested, in the words of the request. */
export function readCreditAction({ credit_action: value }: JsonObject): string {
  const asked = text(value ?? 'none');
  creditActionOf(asked);
  return asked;
}

export function creditActionOf(asked: string): CreditAction {
  return CREDIT_ACTIONS.get(asked) ?? invalid('credit_action', 'Pick a credit action.');
}

/** How the money was returned, as the reply names it. */
export function shownCreditAction(stored: string): string {
  return SHOWN_ACTIONS.get(stored) ?? stored;
}
