/*
 * Keeps the branch of a bank account in a table beside the device's own accounts. The device saves
 * and lists the accounts; saving then records the branch under the account's id, and listing joins
 * the two by that id. An account with no row in the table is listed with a null branch.
 */
import type { AppDb } from '@/devicedb/AppDb';
import type { Handler, Router } from '@/localapi/core/Router';
import type { BankAccountRecord } from '@/rules/records/SettingsRecords';
import { rows, text } from '@/rules/wire';

import { answerAsDevice, recordIn } from './answerAsDevice';
import { knownBranches } from './branches';

export async function makeBankAccounts(db: AppDb): Promise<void> {
  await db.exec('CREATE TABLE server_bank_branches (account_id TEXT PRIMARY KEY, branch_id TEXT NOT NULL)');
}

/** A device's accounts, each of which may also belong to one branch. */
export function registerBankAccounts(router: Router, device: Router): void {
  const save: Handler = async (context) => {
    const { body, db } = context;
    const saved = await answerAsDevice(device, context);
    const id = text(recordIn(saved).id);
    const [branch] = await knownBranches(db, [body.branch_id]);
    // Deleting first lets one path serve new and changed accounts. A save whose branch_id is
    // missing or unknown leaves the account without a branch.
    await db.run('DELETE FROM server_bank_branches WHERE account_id = ?', [id]);
    if (branch) await db.run('INSERT INTO server_bank_branches (account_id, branch_id) VALUES (?, ?)', [id, branch]);
    return saved;
  };
  router.get('/bank-accounts', async (context) => {
    const kept = await context.db.all<{ account_id: string; branch_id: string }>('SELECT * FROM server_bank_branches');
    const branches = new Map(kept.map(({ account_id: id, branch_id: branch }) => [id, branch]));
    const accounts = rows<BankAccountRecord>(await answerAsDevice(device, context));
    return accounts.map((account) => Object.assign(account, { branch_id: branches.get(text(account.id)) ?? null }));
  });
  router.post('/bank-accounts', save);
  router.put('/bank-accounts/:id', save);
}
