/*
 * Loads, edits and saves the bank accounts of a shop. An account passes through three shapes: the
 * row read from the backend, the draft of strings that a form can edit, and the body that is sent
 * back. `SHARED` stands in for a null branch while the account is in the form, and blank text
 * stands in for a missing value. The two mappings have to stay each other's inverse, or opening
 * and saving an account would change it.
 */
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf } from '@/client/http/putChanges';
import type { BankAccountRecord } from '@/rules/records/SettingsRecords';
import { num, pageOf, record, str, text } from '@/rules/wire';

/** Where the shop deposits its cash and checks. */
export interface BankAccountRow {
  id: string;
  /** Null for an account that all branches share. */
  branchId: string | null;
  bankName: string;
  accountName: string;
  /** Only the last digits. */
  accountNumberMasked: string | null;
  isActive: boolean;
  sortOrder: number;
  notes: string | null;
}

/** The value for "all branches" in a choice of one. */
export const SHARED = 'shared';

/** A bank account as its form holds it. */
export interface AccountDraft {
  /** Undefined for a new account. */
  id?: string;
  /** A branch's id, or `SHARED`. */
  branch: string;
  bank: string;
  account: string;
  last: string;
  /**
   * Text while it is edited; `accountBody` turns it into a number.
   */
  sortOrder: string;
  notes: string;
  isActive: boolean;
}

export const NEW_ACCOUNT: AccountDraft = {
  branch: SHARED,
  bank: '',
  account: '',
  last: '',
  sortOrder: '0',
  notes: '',
  isActive: true,
};

export async function fetchBankAccounts(): Promise<BankAccountRow[]> {
  // Takes the rows of a single answer and asks for no further page.
  return pageOf((await api.get<unknown>(EP.ADMIN.BANK_ACCOUNTS)).data, mapBankAccount).rows;
}

export const saveBankAccount = saverOf(EP.ADMIN.BANK_ACCOUNTS, EP.ADMIN.BANK_ACCOUNT, accountBody, {
  // The current state of one account is found by loading the list again; it is undefined if the
  // account is no longer there.
  read: async ({ id }) => (await fetchBankAccounts()).map(accountDraft).find((account) => account.id === id),
});

/**
 * An empty branch id becomes null, thus shared. An account counts as active unless the field is
 * exactly false.
 */
export function mapBankAccount(wire: unknown): BankAccountRow {
  const account = record<BankAccountRecord>(wire);
  return {
    id: text(account.id),
    branchId: text(account.branch_id) || null,
    bankName: text(account.bank_name),
    accountName: text(account.account_name),
    accountNumberMasked: str(account.account_number_masked),
    isActive: account.is_active !== false,
    sortOrder: num(account.sort_order),
    notes: str(account.notes),
  };
}

export function accountDraft(row: BankAccountRow): AccountDraft {
  return {
    id: row.id,
    branch: row.branchId ?? SHARED,
    bank: row.bankName,
    account: row.accountName,
    last: row.accountNumberMasked ?? '',
    sortOrder: String(row.sortOrder),
    notes: row.notes ?? '',
    isActive: row.isActive,
  };
}

/**
 * The branch "shared" goes out as null, and a last-digits field of only spaces does too. A blank
 * sort order becomes 0, since `Number('')` is 0.
 */
export function accountBody({ branch, bank, account, last, sortOrder, notes, isActive }: AccountDraft) {
  return {
    branch_id: branch === SHARED ? null : branch,
    bank_name: bank.trim(),
    account_name: account.trim(),
    account_number_masked: last.trim() || null,
    is_active: isActive,
    sort_order: Number(sortOrder),
    notes: notes.trim() || null,
  };
}
