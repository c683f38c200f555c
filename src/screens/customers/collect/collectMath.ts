import type { PayableDoc } from '@/client/customers/payments';
import { pesos, pesosToCentavos } from '@/rules/money';

export interface CollectInput {
  /** Pays the whole balance, rather than ticked documents. */
  applyAll: boolean;
  outstanding: number;
  /** What is due on each ticked document. */
  checkedDue: readonly number[];
  /** How much credit notes pay of the one ticked document. */
  creditTotal: number;
  /** What is due on that document; 0 if several are ticked, or none. */
  singleDue: number;
  tendered: number;
  hasMethod: boolean;
  hasDate: boolean;
}

/** How a payment is distributed. Money is in pesos, to the centavo. */
export function collectMath(input: CollectInput) {
  const { applyAll, checkedDue, hasMethod, hasDate } = input;
  const [outstanding, credit, singleDue, tendered] = [
    input.outstanding,
    input.creditTotal,
    input.singleDue,
    input.tendered,
  ].map(pesosToCentavos) as [number, number, number, number];
  const checkedTotal = checkedDue.reduce((sum, due) => sum + pesosToCentavos(due), 0);
  const owed = applyAll ? outstanding : checkedTotal;
  const hasCap = applyAll ? outstanding > 0 : checkedDue.length > 0;
  const cap = applyAll ? outstanding : Math.max(0, checkedTotal - credit);
  const applied = hasCap ? Math.min(tendered, cap) : tendered;
  return {
    checkedTotal: pesos(checkedTotal),
    /** The credit notes leave nothing to pay. */
    fullyCovered: singleDue > 0 && credit >= singleDue,
    hasCap,
    cap: pesos(cap),
    applied: pesos(applied),
    change: pesos(hasCap ? Math.max(0, tendered - cap) : 0),
    remaining: pesos(Math.max(0, owed - credit - applied)),
    canSave: (tendered > 0 ? hasMethod : credit > 0) && hasDate && (applyAll || checkedDue.length > 0),
  };
}

export function sortOldestDueFirst(documents: readonly PayableDoc[]): PayableDoc[] {
  return [...documents].sort((a, b) => Number(age(a) > age(b)) - Number(age(a) < age(b)));
}

/** Documents without a due date come last. Of equal ones, the one that was issued first comes first. */
function age({ dueDate, issueDate }: PayableDoc): string {
  return `${dueDate ?? '~'} ${issueDate ?? ''}`;
}

/** An amount as the app writes it into a field. */
export function r2(amount: number): string {
  return String(pesos(pesosToCentavos(amount)));
}
