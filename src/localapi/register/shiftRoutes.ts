import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { assertSafe } from '@/localapi/core/assertSafe';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, pageParams, paginate, trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { findApprover } from '@/localapi/people/approvers';
import { isPin, secretText } from '@/localapi/people/secrets';
import type { JsonObject } from '@/rules/jsonObject';
import { cents } from '@/rules/money';
import { isOwner, WILDCARD } from '@/rules/permissions';

import { buildSummary, loadShift, LOCAL_TERMINAL, sessionJson, shiftRowsSql, type SessionRow } from './sessionJson';
import { closeShiftTx, getShift, openShiftTx } from './shifts';

export function registerShifts(router: Router): void {
  router.get('/pos/terminals', listTerminals);
  router.get('/pos/sessions', listSessions);
  router.get('/pos/sessions/:id', showSession);
  router.get('/pos/sessions/:id/summary', showSummary);
  router.post('/pos/sessions/open', openSession);
  router.patch('/pos/sessions/:id/close', closeSession);
}

function listTerminals(context: RouteContext) {
  requirePermission(context, 'pos.session.read');
  const { page, perPage } = pageParams(context.query, 100);
  return paginate([LOCAL_TERMINAL], 1, page, perPage);
}

async function listSessions(context: RouteContext) {
  const caller = requirePermission(context, 'pos.session.read');
  const { db, query } = context;
  const { from, to } = dayWindow(query.from, query.to);
  const { where, params } = givenFilters([
    ['status = ?', trimmed(firstParam(query.status))],
    ['(user_id = ? OR user_id IS NULL)', trimmed(firstParam(query.cashier_id))],
    ['opened_at >= ?', from],
    ['opened_at < ?', to],
  ]);
  const found = await readPage<SessionRow>(db, query, {
    perPage: 20,
    total: await countRows(db, `shifts WHERE ${where}`, params),
    params,
    sql: shiftRowsSql(where),
  });
  return { ...found, data: found.data.map((shift) => sessionJson(shift, caller.id)) };
}

async function showSession(context: RouteContext) {
  const caller = requirePermission(context, 'pos.session.read');
  return sessionReply(context.db, context.params.id, caller);
}

async function showSummary(context: RouteContext) {
  requirePermission(context, 'pos.session.read');
  const { db, params } = context;
  return buildSummary(db, (await getShift(db, params.id ?? '')) ?? notFound('Session'));
}

async function openSession(context: RouteContext) {
  const caller = requirePermission(context, 'pos.session.open');
  const { body, db } = context;
  if (!body.terminal_id) invalid('terminal_id', 'The terminal id field is required.');
  const openingFloat = readCash(body, 'opening_cash');
  const session = await inTransaction(db, async (tx) => {
    const id = await openShiftTx(tx, { userId: caller.id, openingFloat });
    return sessionJson(await findShift(tx, id), caller.id);
  });
  return ok({ ...session, data: session }, 201);
}

async function closeSession(context: RouteContext) {
  const { body, db, params, user } = context;
  const { admin_pin: adminPin = null } = body;
  const closer =
    adminPin === null ? requirePermission(context, 'pos.session.close') : await findOwner(db, secretText(adminPin));
  const override = `Closed by ${closer.name} (admin PIN override${user ? ` for ${user.name}` : ''})`;
  const note = [trimmed(body.notes), adminPin !== null && override].filter(Boolean).join(' · ') || null;
  return inTransaction(db, async (tx) => {
    const shift = (await getShift(tx, params.id ?? '')) ?? notFound('Session');
    if (shift.status === 'closed') fail(422, 'Session is already closed.');
    if (shift.user_id !== null && shift.user_id !== closer.id && !isOwner(closer.permissions)) {
      fail(403, 'You can only close your own session unless you are an administrator.');
    }
    await closeShiftTx(tx, shift.id, { countedCash: readCash(body, 'closing_cash'), note });
    return sessionReply(tx, shift.id, closer);
  });
}

/** With an owner's PIN, a cashier can close any shift. */
async function findOwner(db: AppDb, pin: string): Promise<SessionUser> {
  if (!isPin(pin)) invalid('admin_pin', 'The PIN must be between 4 and 6 digits.');
  const owner = await findApprover(db, pin, WILDCARD);
  return owner ?? fail(403, 'Invalid PIN. Ask an administrator to enter their PIN.', undefined, 'INVALID_ADMIN_PIN');
}

async function sessionReply(db: AppDbTx, id: string | undefined, asker: SessionUser) {
  const shift = await findShift(db, id);
  return { data: sessionJson(shift, asker.id), summary: await buildSummary(db, shift) };
}

async function findShift(db: AppDbTx, id: string | undefined) {
  return (await loadShift(db, id ?? '')) ?? notFound('Session');
}

/** Pesos as centavos. An empty text counts as an empty drawer. */
function readCash(body: JsonObject, field: 'opening_cash' | 'closing_cash'): number {
  const value = body[field];
  const amount = typeof value === 'string' || typeof value === 'number' ? Number(value) : Number.NaN;
  if (!(amount >= 0)) invalid(field, `The ${field.replace('_', ' ')} must be a number of at least 0.`);
  const cash = cents(amount);
  assertSafe(field, cash);
  return cash;
}
