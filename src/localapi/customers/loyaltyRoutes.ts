/*
 * Answers requests for the loyalty configuration and for a customer's account, history and manual
 * adjustments. Each handler checks the permission first, and those for a customer then look the
 * customer up, so an unknown id gives "not found" and not an empty account. The two handlers that
 * write read the current values inside the transaction that stores the new ones, so a change is
 * based on what is really there, and a failed check leaves the stored data as it was.
 */
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow } from '@/devicedb/rows';
import { assertSafe } from '@/localapi/core/assertSafe';
import { requirePermission } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { invalid } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { isMade, requestId } from '@/localapi/core/requestId';
import { currencySymbol } from '@/rules/displayPrefs';
import type { LoyaltyAccount, LoyaltyConfig, LoyaltyEntryRecord } from '@/rules/records/LoyaltyRecords';
import { num } from '@/rules/wire';

import { findCustomer } from './customers';
import { LOYALTY_DEFAULTS, loyaltyConfig, saveLoyaltyConfig } from './loyalty';

export function registerLoyalty(router: Router): void {
  router.get('/loyalty/config', showConfig);
  router.put('/loyalty/config', saveConfig);
  router.get('/loyalty/customers/:id', showAccount);
  router.get('/loyalty/customers/:id/transactions', listMovements);
  router.post('/loyalty/customers/:id/adjust', adjustPoints);
}

async function showConfig(context: RouteContext) {
  requirePermission(context, 'loyalty.config.read');
  return { data: await loyaltyConfig(context.db) };
}

async function saveConfig(context: RouteContext) {
  requirePermission(context, 'loyalty.config.manage');
  const { body, db } = context;
  // Other keys in the body are ignored, so they never reach the stored configuration.
  const changes = Object.entries(body).filter(([key]) => Object.hasOwn(LOYALTY_DEFAULTS, key));
  const data = await inTransaction(db, async (tx) => {
    const config: LoyaltyConfig = { ...(await loyaltyConfig(tx)), ...Object.fromEntries(changes) };
    // A rate that can't be read as a number counts as -1 and is refused too.
    if ((numberFrom(config.earn_rate) ?? -1) < 0) {
      invalid('earn_rate', `Points earned per ${currencySymbol()}1 must be zero or more.`);
    }
    // `showAccount` divides by this number, so zero must not get through.
    if ((numberFrom(config.points_per_peso) ?? 0) < 1) {
      invalid('points_per_peso', `Points needed per ${currencySymbol()}1 must be at least 1.`);
    }
    for (const [field, value] of Object.entries(config)) assertSafe(field, num(value));
    // The points for spending ten million pesos.
    assertSafe('earn_rate', num(config.earn_rate) * 10_000_000);
    await saveLoyaltyConfig(tx, config);
    return config;
  });
  return { data };
}

async function showAccount(context: RouteContext): Promise<{ loyalty: LoyaltyAccount }> {
  requirePermission(context, 'loyalty.read');
  const { db } = context;
  const customer = await findCustomer(db, context.params.id);
  // A customer has no row until points are first moved. The figures below are then zero.
  const [account] = await db.all<{ balance: number; total_earned: number; total_redeemed: number }>(
    'SELECT balance, total_earned, total_redeemed FROM loyalty_accounts WHERE customer_id = ?',
    [customer.id],
  );
  const { is_enabled, minimum_redeem_points, points_per_peso, earn_rate } = await loyaltyConfig(db);
  const balance = account?.balance ?? 0;
  // The value is rounded to centavos: 250 points at 100 per peso are worth 2.5. Even with a
  // minimum of 0, an empty balance can't be redeemed.
  return {
    loyalty: {
      balance,
      peso_equivalent: Math.round((balance / num(points_per_peso)) * 100) / 100,
      total_earned: account?.total_earned ?? 0,
      total_redeemed: account?.total_redeemed ?? 0,
      can_redeem: Boolean(is_enabled) && balance > 0 && balance >= num(minimum_redeem_points),
      minimum_redeem_points,
      points_per_peso,
      earn_rate,
    },
  };
}

async function listMovements(context: RouteContext) {
  requirePermission(context, 'loyalty.read');
  const { db, query } = context;
  const { id } = await findCustomer(db, context.params.id);
  // Entries with the same time are sorted by `rowid`, so that they keep their places from one page
  // to the next. The LEFT JOIN keeps entries that no user made, with null as the name.
  return readPage<LoyaltyEntryRecord>(db, query, {
    total: await countRows(db, 'loyalty_transactions WHERE customer_id = ?', [id]),
    sql: `SELECT loyalty_transactions.id, type, transacted_at, description, users.name AS performed_by, points, balance_after
      FROM loyalty_transactions LEFT JOIN users ON users.id = performed_by
      WHERE customer_id = ?
      ORDER BY transacted_at DESC, loyalty_transactions.rowid DESC
      LIMIT ? OFFSET ?`,
    params: [id],
    perPage: 15,
  });
}

async function adjustPoints(context: RouteContext) {
  const user = requirePermission(context, 'loyalty.adjust');
  const { body, db } = context;
  const { id } = await findCustomer(db, context.params.id);
  // The fraction goes before the check for zero, so 0.9 is refused and -2.9 counts as -2.
  const points = Math.trunc(numberFrom(body.points) ?? 0);
  if (points === 0) invalid('points', 'Enter a number of points other than zero.');
  const reason = trimmed(body.reason) ?? invalid('reason', 'Give a reason.');
  const entryId = await requestId(context);
  await db.transaction(async (tx) => {
    // The entry is stored under the request's id, so a request that is sent again finds it here
    // and changes nothing, but gets the same reply.
    if (await isMade(tx, 'loyalty_transactions', entryId)) return;
    const [account] = await tx.all<{ balance: number }>('SELECT balance FROM loyalty_accounts WHERE customer_id = ?', [
      id,
    ]);
    const balance = (account?.balance ?? 0) + points;
    if (balance < 0) invalid('points', 'That would take the balance below zero.');
    // Beyond 2^53 - 1, whole numbers are no longer exact and later sums could be off.
    if (!Number.isSafeInteger(balance)) invalid('points', 'That is more than an account can hold.');
    // The balance is replaced, not added to, which is right only because it was read in this
    // transaction. Points given raise `total_earned` and points taken raise `total_redeemed`: -8
    // passes 0 and 8.
    await tx.run(
      `INSERT INTO loyalty_accounts (customer_id, balance, total_earned, total_redeemed) VALUES (?1, ?2, ?3, ?4)
      ON CONFLICT (customer_id) DO UPDATE
      SET balance = ?2, total_earned = total_earned + ?3, total_redeemed = total_redeemed + ?4`,
      [id, balance, Math.max(points, 0), Math.max(-points, 0)],
    );
    await insertRow(tx, 'loyalty_transactions', {
      id: entryId,
      customer_id: id,
      type: 'adjust',
      points,
      balance_after: balance,
      description: reason,
      performed_by: user.id,
      transacted_at: new Date().toISOString(),
    });
  });
  return { message: 'Points adjusted.' };
}
