import { requirePermission } from '@/localapi/core/guards';
import { bool, str } from '@/localapi/core/params';
import { invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { SqlValue } from '@/platform/database/driver';
import type { JsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import { num } from '@/rules/wire';

interface BankAccountRow {
  id: string;
  bank_name: string;
  account_name: string;
  account_number_masked: string | null;
  notes: string | null;
  sort_order: number;
  is_active: number;
}

export function registerBankAccounts(router: Router): void {
  router.get('/bank-accounts', listBankAccounts);
  router.post('/bank-accounts', createBankAccount);
  router.put('/bank-accounts/:id', updateBankAccount);
  router.delete('/bank-accounts/:id', deleteBankAccount);
}

async function listBankAccounts(context: RouteContext) {
  requirePermission(context, 'bank_accounts.view');
  const rows = await context.db.all<BankAccountRow>(
    `SELECT id, bank_name, account_name, account_number_masked, notes, sort_order, is_active FROM bank_accounts
    ORDER BY sort_order, bank_name COLLATE NOCASE`,
  );
  return rows.map(bankAccountRecord);
}

async function createBankAccount(context: RouteContext) {
  requirePermission(context, 'bank_accounts.manage');
  const account = readBankAccount(newId(), context.body);
  await context.db.run(
    `INSERT INTO bank_accounts
      (bank_name, account_name, account_number_masked, notes, sort_order, is_active, updated_at, id, created_at)
    VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?7)`,
    storedValues(account),
  );
  return ok(bankAccountRecord(account), 201);
}

async function updateBankAccount(context: RouteContext) {
  requirePermission(context, 'bank_accounts.manage');
  const account = readBankAccount(context.params.id ?? '', context.body);
  await context.db.transaction(async (tx) => {
    const updated = await tx.all(
      `UPDATE bank_accounts
      SET bank_name = ?, account_name = ?, account_number_masked = ?, notes = ?, sort_order = ?, is_active = ?,
        updated_at = ?
      WHERE id = ? RETURNING id`,
      storedValues(account),
    );
    if (updated.length === 0) notFound('Bank account');
  });
  return bankAccountRecord(account);
}

async function deleteBankAccount(context: RouteContext) {
  requirePermission(context, 'bank_accounts.manage');
  await context.db.run('DELETE FROM bank_accounts WHERE id = ?', [context.params.id ?? '']);
  return { message: 'Bank account deleted.' };
}

function readBankAccount(id: string, body: JsonObject): BankAccountRow {
  return {
    id,
    bank_name: str(body.bank_name) ?? invalid('bank_name', 'The bank name field is required.'),
    account_name: str(body.account_name) ?? invalid('account_name', 'The account name field is required.'),
    account_number_masked: str(body.account_number_masked),
    notes: str(body.notes),
    sort_order: num(body.sort_order),
    is_active: body.is_active === undefined || bool(body.is_active) ? 1 : 0,
  };
}

/** In the order that both statements name them in. */
function storedValues(account: BankAccountRow): SqlValue[] {
  const { bank_name, account_name, account_number_masked, notes, sort_order, is_active, id } = account;
  const now = new Date().toISOString();
  return [bank_name, account_name, account_number_masked, notes, sort_order, is_active, now, id];
}

/** Every account belongs to the whole store, none to a branch. */
function bankAccountRecord({ is_active, ...account }: BankAccountRow) {
  return { ...account, branch_id: null, is_active: is_active === 1 };
}
