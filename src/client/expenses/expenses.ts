import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { underKey } from '@/client/http/underKey';
import { recordOf } from '@/client/http/recordOf';
import { type Pesos, pesosToCentavos } from '@/rules/money';
import { personName } from '@/rules/personName';
import type { ExpenseRecord } from '@/rules/records/ExpenseRecord';
import { bool, nameOf, num, pageOf, record, str, text, type Page } from '@/rules/wire';

/** What the shop has paid for something. In pesos. */
export interface Expense {
  id: string;
  no: string | null;
  description: string;
  tax: Pesos;
  total: Pesos;
  /** The business day. */
  date: string | null;
  /** pending, approved, rejected, paid or voided */
  status: string;
  category: string | null;
  vendor: string | null;
  reference: string | null;
  method: string | null;
  notes: string | null;
  fromTill: boolean;
  /** The number of the shift whose drawer paid. */
  shiftNo: string | null;
  recordedBy: string | null;
  approvedAt: string | null;
  rejectionReason: string | null;
  voidReason: string | null;
  /** Who has decided whether it is voided. */
  voidDecision: { approved: boolean; by: string } | null;
}

/** A new expense, in pesos. */
export interface ExpenseInput {
  description: string;
  amount: Pesos;
  taxAmount: Pesos;
  /** The business day. */
  expenseDate: string;
  categoryId: string | null;
  paymentMethodId: string | null;
  vendor: string;
  referenceNo: string;
  notes: string;
  /** The open shift. */
  posSessionId: string | null;
  /** Its drawer has paid. */
  deductsFromTill: boolean;
}

export interface ExpenseFilters {
  status: string;
  search: string;
  /** Business days, or empty. */
  from: string;
  to: string;
  page: number;
}

export async function fetchExpenses(filters: ExpenseFilters): Promise<Page<Expense>> {
  const given = Object.entries(filters).filter(([, value]) => value !== '');
  const { data } = await api.get<unknown>(EP.EXPENSES.LIST, { params: { per_page: 25, ...Object.fromEntries(given) } });
  return pageOf(data, mapExpense);
}

export async function fetchExpense(id: string): Promise<Expense> {
  const { data } = await api.get<unknown>(EP.EXPENSES.ONE(id));
  return mapExpense(recordOf(data));
}

export async function createExpense(expense: ExpenseInput, key: string): Promise<Expense> {
  const { data } = await api.post<unknown>(EP.EXPENSES.CREATE, expenseBody(expense), underKey(key));
  return mapExpense(recordOf(data));
}

/** All values are sent as texts, and empty ones are left out. */
export function expenseBody(expense: ExpenseInput): Readonly<Record<string, string>> {
  const { amount, taxAmount, deductsFromTill } = expense;
  const optional = {
    category_id: expense.categoryId,
    payment_method_id: expense.paymentMethodId,
    vendor: expense.vendor,
    reference_no: expense.referenceNo,
    notes: expense.notes,
    pos_session_id: deductsFromTill ? expense.posSessionId : null,
  };
  return {
    description: expense.description.trim(),
    amount: twoDecimals(amount),
    tax_amount: twoDecimals(taxAmount),
    total_amount: twoDecimals(amount + taxAmount),
    expense_date: expense.expenseDate,
    deducts_from_till: deductsFromTill ? '1' : '0',
    ...Object.fromEntries(Object.entries(optional).flatMap(([name, value]) => (value ? [[name, value]] : []))),
  };
}

function twoDecimals(pesos: Pesos): string {
  return (pesosToCentavos(pesos) / 100).toFixed(2);
}

export function mapExpense(wire: unknown): Expense {
  const expense = record<ExpenseRecord>(wire);
  const decider = personName(expense.void_authorized_by);
  const isDecided = decider !== null && expense.void_status !== 'pending';
  return {
    id: text(expense.id),
    no: str(expense.expense_no),
    description: text(expense.description),
    tax: num(expense.tax_amount),
    total: num(expense.total_amount),
    date: str(expense.expense_date),
    status: text(expense.status),
    category: nameOf(expense.category),
    vendor: str(expense.vendor),
    reference: str(expense.reference_no),
    method: nameOf(expense.payment_method),
    notes: str(expense.notes),
    fromTill: bool(expense.deducts_from_till, false),
    shiftNo: str(record(expense.pos_session).session_no),
    recordedBy: personName(expense.created_by),
    approvedAt: str(expense.approved_at),
    rejectionReason: str(expense.rejection_reason),
    voidReason: str(expense.void_reason),
    voidDecision: isDecided ? { approved: expense.void_status !== 'rejected', by: decider } : null,
  };
}
