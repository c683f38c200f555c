import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { underKey } from '@/client/http/underKey';
import type { Pesos } from '@/rules/money';
import type {
  ArLedgerEntry,
  CreditAccount,
  CreditLogEntry,
  CreditStatement,
  CustomerStatement,
} from '@/rules/records/CreditAccount';
import type { OrderInvoice } from '@/rules/records/SalesOrder';
import { bool, listOf, nameOf, num, record, rows, str, text, type Untrusted } from '@/rules/wire';

/** What a customer may owe and does. */
export interface CustomerCredit {
  balance: Pesos;
  /** 0 without a limit. */
  creditLimit: Pesos;
  availableCredit: Pesos;
  terms: string | null;
  onHold: boolean;
  holdReason: string | null;
  /** In percent. */
  interestRate: number;
  gracePeriodDays: number;
  /** By days past due. */
  aging: { current: Pesos; d1_30: Pesos; d31_60: Pesos; d61_90: Pesos; over90: Pesos } | null;
  /** Newest first. */
  recent: LedgerEntry[];
}

/** What changed a customer's balance. */
export interface LedgerEntry {
  id: string;
  entryNo: string | null;
  type: string;
  date: string | null;
  description: string | null;
  ref: string | null;
  debit: Pesos;
  credit: Pesos;
  /** After this entry. */
  balance: Pesos;
  isVoid: boolean;
  reversible: boolean;
}

/** The ledger of a period, oldest first. */
export interface ArStatement {
  opening: Pesos;
  closing: Pesos;
  charges: Pesos;
  payments: Pesos;
  entries: LedgerEntry[];
}

/** Every sales document of a customer, newest first, with what they come to. */
export interface InvoiceStatement {
  invoiced: Pesos;
  paid: Pesos;
  balance: Pesos;
  invoices: StatementDocument[];
}

export interface StatementDocument {
  id: string;
  no: string | null;
  issued: string | null;
  due: string | null;
  total: Pesos;
  amountDue: Pesos;
  status: string;
}

/** One change of a credit setting. */
export interface CreditLog {
  id: string;
  field: string;
  old: string | null;
  next: string | null;
  reason: string | null;
  by: string | null;
  at: string | null;
}

export async function fetchCredit(customerId: string): Promise<CustomerCredit> {
  return mapCredit((await api.get<unknown>(EP.CUSTOMERS.CREDIT(customerId))).data);
}

export async function fetchInvoiceStatement(customerId: string): Promise<InvoiceStatement> {
  const statement = record<CustomerStatement>((await api.get<unknown>(EP.CUSTOMERS.STATEMENT(customerId))).data);
  return {
    invoiced: num(statement.total_invoiced),
    paid: num(statement.total_paid),
    balance: num(statement.balance),
    invoices: rows(statement.invoices).map(mapStatementDocument).reverse(),
  };
}

/** For all time, or between business days, either of which may be empty. */
export async function fetchArStatement(customerId: string, from = '', to = ''): Promise<ArStatement> {
  const params = { from: from || undefined, to: to || undefined };
  const { data } = await api.get<unknown>(EP.CUSTOMERS.CREDIT_STATEMENT(customerId), { params });
  const statement = record<CreditStatement>(data);
  const summary = record(statement.summary);
  return {
    opening: num(statement.opening_balance),
    closing: num(statement.closing_balance),
    charges: num(summary.total_charges),
    payments: num(summary.total_payments),
    entries: rows(statement.entries).map(mapEntry),
  };
}

export async function fetchCreditLogs(customerId: string): Promise<CreditLog[]> {
  const { data } = await api.get<unknown>(EP.CUSTOMERS.CREDIT_LOGS(customerId));
  return listOf(data).map(mapCreditLog);
}

export async function setCreditHold(customerId: string, hold: boolean, reason: string): Promise<void> {
  await api.post(EP.CUSTOMERS.CREDIT_HOLD(customerId), { hold, reason: reason.trim() });
}

/** Above zero the customer owes more. */
export async function adjustCredit(
  customerId: string,
  amount: number,
  description: string,
  key: string,
  notes = '',
): Promise<void> {
  const body = { amount, description: description.trim(), notes: notes.trim() || undefined };
  await api.post(EP.CUSTOMERS.CREDIT_ADJUST(customerId), body, underKey(key));
}

export async function reverseLedgerEntry(customerId: string, entryId: string, reason: string): Promise<void> {
  await api.post(EP.CUSTOMERS.CREDIT_REVERSE(customerId, entryId), { description: reason.trim() });
}

export function canReverse({ isVoid, type, reversible }: LedgerEntry): boolean {
  return !isVoid && type !== 'reversal' && reversible;
}

/** What an entry is for. The description may also contain the number of its document. */
export function entryText({ type, description, ref }: Pick<LedgerEntry, 'type' | 'description' | 'ref'>): string {
  // There, the reason of a credit note is stored as a code.
  const about = type === 'credit_note' ? (description ?? '').replaceAll('_', ' ') : (description ?? '');
  return ref === null || about.includes(ref) ? about : [about, ref].filter(Boolean).join(' · ');
}

export function mapCredit(reply: unknown): CustomerCredit {
  const { account: wire, recent_entries } = record<CreditAccount>(reply);
  const account = record(wire);
  const aging = account.aging ?? null;
  return {
    balance: num(account.balance),
    creditLimit: num(account.credit_limit),
    availableCredit: num(account.available_credit),
    terms: str(account.payment_terms),
    onHold: bool(account.credit_hold, false),
    holdReason: str(account.credit_hold_reason),
    interestRate: num(account.interest_rate),
    gracePeriodDays: num(account.grace_period_days),
    aging: aging === null ? null : mapAging(record(aging)),
    recent: rows(recent_entries).map(mapEntry),
  };
}

export function mapEntry(entry: Untrusted<ArLedgerEntry>): LedgerEntry {
  return {
    id: text(entry.id),
    entryNo: str(entry.entry_no),
    type: str(entry.entry_type) ?? 'entry',
    date: str(entry.transaction_date),
    description: str(entry.description),
    ref: str(entry.reference_no),
    debit: num(entry.debit_amount),
    credit: num(entry.credit_amount),
    balance: num(entry.running_balance),
    isVoid: bool(entry.is_void, false),
    reversible: bool(entry.can_reverse, true),
  };
}

function mapAging(aging: Untrusted<CreditAccount['account']['aging']>) {
  return {
    current: num(aging.current),
    d1_30: num(aging['1_30']),
    d31_60: num(aging['31_60']),
    d61_90: num(aging['61_90']),
    over90: num(aging.over_90),
  };
}

function mapStatementDocument(wire: Untrusted<OrderInvoice>): StatementDocument {
  return {
    id: text(wire.id),
    no: str(wire.invoice_no),
    issued: str(wire.issue_date),
    due: str(wire.due_date),
    total: num(wire.total),
    amountDue: num(wire.amount_due),
    status: str(wire.status) ?? 'sent',
  };
}

function mapCreditLog(log: Untrusted<CreditLogEntry>, index: number): CreditLog {
  return {
    id: text(log.id) || String(index),
    field: str(log.field_changed) ?? 'Setting',
    old: text(log.old_value) || null,
    next: text(log.new_value) || null,
    reason: str(log.reason),
    by: str(log.changed_by) ?? nameOf(log.changed_by),
    at: str(log.created_at),
  };
}
