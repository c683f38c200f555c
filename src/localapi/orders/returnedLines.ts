import type { AppDbTx } from '@/devicedb/AppDb';
import { UserError } from '@/localapi/core/UserError';
import { restockQtyTx, type SaleReference } from '@/localapi/stock/allocation';
import { QTY_TOLERANCE } from '@/localapi/stock/movements';
import type { SqlValue } from '@/platform/database/driver';
import { baseQuantity } from '@/rules/baseQuantity';
import { type Centavos, pesos } from '@/rules/money';
import { newId } from '@/rules/newId';
import { refundFor, type RefundedLine } from '@/rules/refundFor';
import type { ReturnableLine } from '@/rules/records/ReturnRecord';
import type { SoldLot } from '@/rules/records/SalesOrder';
import { roundQty } from '@/rules/roundQty';

import type { ReturnedItem } from './returnRequest';

/** A line of a sale or an order. Money is in centavos, quantities are in the unit that was sold. */
export interface SoldLine extends RefundedLine {
  id: string;
  productId: string;
  productName: string;
  unit: string | null;
  packSize: number;
  unitPrice: Centavos;
  isTrackable: number;
  /** How much of the product, in base units, is on the lines before it or has come back into stock. */
  passed: number;
  /** The lots that it was sold from: a list of `SoldLot` as JSON. */
  lots: string;
}

export interface ReturnedLine extends ReturnedItem {
  line: SoldLine;
  refund: Centavos;
}

interface SoldIn {
  lines: string;
  document: string;
  reference: SaleReference;
}

/**
 * The lots that each line of document ?1 was sold from, as JSON, and how much of its product was sold up to there. The
 * parameters are the names of its tables, and what its stock movements refer to. Those stand in the order of the lines,
 * with one for each lot of a line.
 */
export function soldLotsSql({ lines, document, reference }: SoldIn): string {
  return `SELECT line_id, line_end, json_group_array(
      json_object('lot_number', lot_no, 'expiry_date', nullif(expiry_date, '')) ORDER BY lot_end
    ) FILTER (WHERE lot_no IS NOT NULL) AS lots
    FROM (
      SELECT id AS line_id, product_id, quantity * pack_size AS sold,
        total(quantity * pack_size) OVER (PARTITION BY product_id ORDER BY rowid) AS line_end
      FROM ${lines} WHERE ${document} = ?1
    ) AS line
    LEFT JOIN (
      SELECT product_id, batch_id, -qty AS taken, total(-qty) OVER (PARTITION BY product_id ORDER BY rowid) AS lot_end
      FROM inventory_transactions WHERE reference_type = '${reference}' AND reference_id = ?1 AND type = 'sale'
    ) AS moved
      ON moved.product_id = line.product_id
        AND lot_end > line_end - sold + ${QTY_TOLERANCE} AND lot_end - taken < line_end - ${QTY_TOLERANCE}
    LEFT JOIN product_batches ON product_batches.id = batch_id
    GROUP BY line_id`;
}

/** The lines of document ?1 in their order, with what was already returned of them. */
export function returnableLinesSql(names: SoldIn & { returnedLines: string; line: string; returns: string }): string {
  const { lines, document, returnedLines, line, returns } = names;
  return `SELECT sold.id, product_id AS productId, product_name AS productName, ifnull(sell_uom, unit) AS unit, quantity,
      pack_size AS packSize, unit_price AS unitPrice, line_total AS lineTotal, ifnull(is_trackable, 0) AS isTrackable,
      line_end - (quantity - ifnull(restocked, 0)) * pack_size AS passed,
      lots, ifnull(returned, 0) AS returned, ifnull(refunded, 0) AS refunded
    FROM ${lines} AS sold
    LEFT JOIN products ON products.id = product_id
    LEFT JOIN (${soldLotsSql(names)}) AS taken ON taken.line_id = sold.id
    LEFT JOIN (
      SELECT ${line} AS line_id, sum(qty) AS returned, sum(qty * restock) AS restocked,
        sum(refund_amount) AS refunded
      FROM ${returnedLines} WHERE return_id IN (${returns}) GROUP BY ${line}
    ) AS back ON back.line_id = sold.id
    WHERE ${document} = ?1
    ORDER BY sold.rowid`;
}

/** Calculates the value of returned goods. Refuses more than is left of a line, even if it is listed twice. */
export function valueReturn(
  sold: readonly SoldLine[],
  items: readonly ReturnedItem[],
  document: 'sale' | 'order',
): ReturnedLine[] {
  const lines = new Map(sold.map((line) => [line.id, line]));
  return items.map((item) => {
    const line = lines.get(item.lineId);
    if (!line) throw new UserError(`One of those items isn’t on this ${document}.`);
    const left = leftOf(line);
    if (item.quantity > left + QTY_TOLERANCE) {
      throw new UserError(`${line.productName}: only ${left} left to return.`);
    }
    const refund = refundFor(line, item.quantity);
    const [returned, refunded] = [line.returned + item.quantity, line.refunded + refund];
    const passed = line.passed + baseQuantity(item.quantity * item.restock, line.packSize);
    lines.set(line.id, { ...line, returned, refunded, passed });
    return { ...item, line, refund };
  });
}

export function totalRefund(returned: readonly ReturnedLine[]): Centavos {
  return returned.reduce((sum, { refund }) => sum + refund, 0);
}

/** The columns that both kinds of returns store for a line. */
export function returnedLineRow(returnId: string, { line, refund, ...item }: ReturnedLine) {
  return {
    id: newId(),
    return_id: returnId,
    product_id: line.productId,
    qty: item.quantity,
    pack_size: line.packSize,
    refund_amount: refund,
    item_condition: item.condition,
    restock: item.restock,
  } satisfies Record<string, SqlValue>;
}

/** Puts the goods back into the lots that they were sold from. */
export async function restockReturnTx(
  tx: AppDbTx,
  returned: readonly ReturnedLine[],
  reference: Omit<Parameters<typeof restockQtyTx>[1], 'productId' | 'baseQty' | 'passed'>,
): Promise<void> {
  for (const { line, quantity, restock } of returned) {
    if (restock !== 1 || line.isTrackable !== 1) continue;
    const { productId, packSize, passed } = line;
    await restockQtyTx(tx, { ...reference, productId, baseQty: baseQuantity(quantity, packSize), passed });
  }
}

export function returnableLine(line: SoldLine): ReturnableLine {
  const lots: SoldLot[] = JSON.parse(line.lots);
  const lotNos = new Set(lots.map((lot) => lot.lot_number));
  return {
    id: line.id,
    product_name: line.productName,
    unit: line.unit,
    quantity: line.quantity,
    returnable_quantity: leftOf(line),
    unit_price: pesos(line.unitPrice),
    line_total: pesos(line.lineTotal),
    refunded_amount: pesos(line.refunded),
    ...(lots.length > 0 && { batch: { lot_number: [...lotNos].join(', ') } }),
  };
}

function leftOf({ quantity, returned }: SoldLine): number {
  return Math.max(0, roundQty(quantity - returned));
}
