import { peso } from '@/rules/fmt';
import type { Pesos } from '@/rules/money';

import { RailCard } from './RailCard';
import { TotalRow } from './TotalRow';

interface TotalsCardProps {
  /** The sums that lead to the total. */
  parts: readonly { l: string; v: Pesos }[];
  total: Pesos;
  paid: Pesos;
  due: Pesos;
}

/** A document's total, and what is still due. Money is in pesos. */
export function TotalsCard({ parts, total, paid, due }: TotalsCardProps) {
  return (
    <RailCard title="Totals">
      {parts.map(({ l, v }) => (
        <TotalRow key={l} l={l} v={peso(v)} tone={v < 0 ? 'color-success' : undefined} />
      ))}
      <TotalRow big l="Total" v={peso(total)} />
      <TotalRow l="Paid" v={peso(paid)} tone="color-success" />
      <TotalRow big l="Balance due" v={peso(due)} tone={due > 0 ? 'color-danger' : undefined} />
    </RailCard>
  );
}
