import type { AppDbTx } from '@/devicedb/AppDb';
import type { Centavos } from '@/rules/money';

import { readAgingOrders } from './agingOrders';

interface Debtor {
  customer_id: string;
  customer_name: string;
  balance: Centavos;
  daysLate: number;
}

/** What customers owe, and the three who are the latest. */
export async function receivablesPosition(db: AppDbTx, asOf: Date) {
  const orders = await readAgingOrders(db, asOf);
  const late = (from: number, to = Infinity) => orders.filter(({ days_overdue: days }) => days >= from && days <= to);
  const owed = (some: typeof orders) => some.reduce((sum, { outstanding }) => sum + outstanding, 0);
  const customers = new Map<string, Debtor>();
  for (const { customer_id, customer_name, outstanding, days_overdue: days } of orders) {
    const debtor = customers.get(customer_id) ?? { customer_id, customer_name, balance: 0, daysLate: 0 };
    debtor.balance += outstanding;
    debtor.daysLate = Math.max(debtor.daysLate, days);
    customers.set(customer_id, debtor);
  }
  return {
    total: owed(orders),
    // Not yet a whole day past due, overdue for up to a week, and for longer.
    current: owed(late(-Infinity, 0)),
    week: owed(late(1, 7)),
    older: owed(late(8)),
    overdueCount: late(1).length,
    over30Count: late(31).length,
    topUnpaid: [...customers.values()].sort(byLateness).slice(0, 3),
  };
}

function byLateness(a: Debtor, b: Debtor): number {
  return b.daysLate - a.daysLate || b.balance - a.balance || (a.customer_name < b.customer_name ? -1 : 1);
}
