/*
 * Works out the points of sales and orders and books them on customer accounts. An award computes
 * the points from the configuration, checks that the document hasn't earned yet, moves the points
 * and marks the document. A reversal finds the earlier entries by their reference and moves back
 * what the balance still covers. Both change the account and its history through one function,
 * within the caller's transaction, so that account, history and mark are stored together or not at
 * all.
 */
import type { AppDbTx } from '@/devicedb/AppDb';
import { getKv, setKv } from '@/devicedb/kv';
import { saveRow } from '@/devicedb/rows';
import { bool } from '@/localapi/core/params';
import { parseJsonObject } from '@/rules/jsonObject';
import type { Centavos } from '@/rules/money';
import { newId } from '@/rules/newId';
import type { LoyaltyConfig } from '@/rules/records/LoyaltyRecords';
import { num } from '@/rules/wire';

const LOYALTY_KEY = 'loyalty_config';

/**
 * Stands in for fields that were not saved. Its keys are also the fields that the configuration
 * route accepts.
 */
export const LOYALTY_DEFAULTS = {
  is_enabled: true,
  /** Points for each peso of a document's total. */
  earn_rate: 0.002,
  points_per_peso: 100,
  minimum_redeem_points: 500,
  maximum_redeem_per_transaction: 0,
  points_expiry_months: 0,
  earn_from_pos: true,
  earn_from_orders: true,
};

type Source = 'pos' | 'order';

/**
 * `referenceType` is stored with each entry and is how a reversal finds it, so a changed value
 * would miss the entries already written.
 */
const DOCUMENTS = {
  pos: { table: 'pos_transactions', referenceType: 'pos_transaction', word: 'POS' },
  order: { table: 'orders', referenceType: 'order', word: 'order' },
} as const;

/** The sale or order that the points came from, or were taken back for. */
interface Document {
  source: Source;
  referenceId: string;
  docNo: string | null;
  userId: string | null;
  at: string;
}

export async function loyaltyConfig(db: AppDbTx): Promise<LoyaltyConfig> {
  return { ...LOYALTY_DEFAULTS, ...parseJsonObject(await getKv(db, LOYALTY_KEY)) };
}

export async function saveLoyaltyConfig(db: AppDbTx, config: LoyaltyConfig): Promise<void> {
  await setKv(db, LOYALTY_KEY, JSON.stringify(config));
}

export function pointsFor(config: LoyaltyConfig, totalCentavos: Centavos, source: Source): number {
  const isOn = bool(config.is_enabled) && bool(source === 'pos' ? config.earn_from_pos : config.earn_from_orders);
  const rate = num(config.earn_rate);
  if (!isOn || totalCentavos <= 0 || rate <= 0) return 0;
  // In binary fractions, 50,000 × 0.29 is slightly less than 14,500.
  const exact = Math.round(totalCentavos * rate * 1_000_000) / 1_000_000;
  // The rate is per peso but the total is in centavos, hence the 100. Part of a point is dropped:
  // 49,999 × 0.002 = 99.998 gives 0.
  return Math.floor(exact / 100);
}

/** Each document earns points only once. Returns how many. */
export async function awardPointsTx(
  tx: AppDbTx,
  award: Document & { customerId: string | null; totalCentavos: Centavos },
): Promise<number> {
  const { source, customerId, totalCentavos, referenceId, docNo } = award;
  if (customerId === null) return 0;
  const points = pointsFor(await loyaltyConfig(tx), totalCentavos, source);
  if (points === 0) return 0;
  const { table, word } = DOCUMENTS[source];
  const [document] = await tx.all<{ points_earned: number }>(`SELECT points_earned FROM ${table} WHERE id = ?`, [
    referenceId,
  ]);
  // `reversePointsTx` leaves this number as it is, so a document whose points were taken back
  // doesn't earn again.
  if (document && document.points_earned > 0) return 0;
  await moveTx(tx, award, customerId, 'earned', points, `Earned from ${word} ${docNo ?? ''}`.trim());
  await saveRow(tx, table, referenceId, { points_earned: points });
  return points;
}

/** Takes back the points of a document, as far as the customer still has them. */
export async function reversePointsTx(tx: AppDbTx, document: Document): Promise<number> {
  const { referenceType, word } = DOCUMENTS[document.source];
  // Takes the smaller of the balance and what the document's entries still add up to. With 10
  // earned and 2 left, that is 2. A second call compares 8 with 0 and gets no row.
  const earned = await tx.all<{ customer_id: string; points: number }>(
    `SELECT customer_id, min(sum(points), balance) AS points
    FROM loyalty_transactions JOIN loyalty_accounts USING (customer_id)
    WHERE reference_type = ? AND reference_id = ?
    GROUP BY customer_id HAVING min(sum(points), balance) > 0`,
    [referenceType, document.referenceId],
  );
  for (const { customer_id: customerId, points } of earned) {
    await moveTx(tx, document, customerId, 'reversed', -points, `Reversed: ${word} ${document.docNo ?? ''}`.trim());
  }
  return earned.reduce((sum, { points }) => sum + points, 0);
}

async function moveTx(
  tx: AppDbTx,
  { source, referenceId, userId, at }: Document,
  customerId: string,
  type: 'earned' | 'reversed',
  points: number,
  description: string,
): Promise<void> {
  // The history entry copies its balance from the account, so the account statement has to come
  // first. A reversal lowers `total_earned` and doesn't count as redeemed.
  await Promise.all([
    tx.run(
      `INSERT INTO loyalty_accounts (customer_id, balance, total_earned) VALUES (?1, ?2, ?2)
      ON CONFLICT (customer_id) DO UPDATE
      SET balance = balance + ?2, total_earned = max(0, total_earned + ?2)`,
      [customerId, points],
    ),
    tx.run(
      `INSERT INTO loyalty_transactions (
        id, customer_id, type, points, balance_after, description, performed_by, transacted_at,
        reference_type, reference_id
      ) SELECT ?, customer_id, ?, ?, balance, ?, ?, ?, ?, ? FROM loyalty_accounts WHERE customer_id = ?`,
      [newId(), type, points, description, userId, at, DOCUMENTS[source].referenceType, referenceId, customerId],
    ),
  ]);
}
