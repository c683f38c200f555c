import { insertRow, saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { bool, trimmed } from '@/localapi/core/params';
import { readSortOrder } from '@/localapi/core/readSortOrder';
import { invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { isMade, requestId } from '@/localapi/core/requestId';
import type { Stored } from '@/localapi/core/withFlags';
import type { JsonObject } from '@/rules/jsonObject';
import type { BankAccountRecord } from '@/rules/records/SettingsRecords';

type BankAccountRow = Stored<Omit<BankAccountRecord, 'branch_id'>>;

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
  const account = { id: await requestId(context), ...readBankAccount(context.body) };
  const now = new Date().toISOString();
  await context.db.transaction(async (tx) => {
    if (await isMade(tx, 'bank_accounts', account.id)) return;
    await insertRow(tx, 'bank_accounts', { ...account, created_at: now, updated_at: now });
  });
  return ok(bankAccountRecord(account), 201);
}

async function updateBankAccount(context: RouteContext) {
  requirePermission(context, 'bank_accounts.manage');
  const { body, db, params } = context;
  const id = params.id ?? '';
  const account = readBankAccount(body);
  await db.transaction(async (tx) => {
    const known = await tx.all('SELECT 1 FROM bank_accounts WHERE id = ?', [id]);
    if (known.length === 0) notFound('Bank account');
    await saveRow(tx, 'bank_accounts', id, { ...account, updated_at: new Date().toISOString() });
  });
  return bankAccountRecord({ id, ...account });
}

async function deleteBankAccount(context: RouteContext) {
  requirePermission(context, 'bank_accounts.manage');
  await context.db.run('DELETE FROM bank_accounts WHERE id = ?', [context.params.id ?? '']);
  return { message: 'Bank account deleted.' };
}

function readBankAccount(body: JsonObject): Omit<BankAccountRow, 'id'> {
  return {
    bank_name: trimmed(body.bank_name) ?? invalid('bank_name', 'The bank name field is required.'),
    account_name: trimmed(body.account_name) ?? invalid('account_name', 'The account name field is required.'),
    account_number_masked: trimmed(body.account_number_masked),
    notes: trimmed(body.notes),
    sort_order: readSortOrder(body.sort_order),
    is_active: body.is_active === undefined || bool(body.is_active) ? 1 : 0,
  };
}

/** All accounts belong to the whole store, none to a branch. */
function bankAccountRecord({ is_active, ...account }: BankAccountRow): BankAccountRecord {
  return { ...account, branch_id: null, is_active: is_active === 1 };
}
