import HistoryIcon from 'lucide-react-native/icons/history';

import type { CreditLog } from '@/client/customers/credit';
import { useCreditLogs } from '@/client/customers/useCredit';
import { titleCase } from '@/kit/detail/wording';
import { ListCard } from '@/kit/listing/ListCard';
import { onlyPage, shownAs } from '@/kit/listing/listView';
import { useListState } from '@/kit/listing/useListState';
import { fmt, peso } from '@/rules/fmt';
import { num } from '@/rules/wire';
import { termsName } from '@/screens/customers/detail/termsName';

/** Who changed the terms or the balance, and why. */
export function History({ customerId }: { customerId: string }) {
  return (
    <ListCard
      list={useListState()}
      query={shownAs(useCreditLogs(customerId), (logs) => onlyPage(logs))}
      row={changeRow}
      count="change"
      cols={[1, 1.2, 2]}
      empty={{ title: 'No changes recorded', subtitle: 'Credit setting changes for this customer will appear here.' }}
    />
  );
}

function changeRow({ field, old, next, reason, by, at }: CreditLog) {
  const shown = (value: string | null) => (field === 'balance' ? peso(num(value)) : termsName(value ?? '—'));
  return {
    icon: HistoryIcon,
    tone: 'muted',
    title: titleCase(field),
    meta: `${shown(old)} → ${shown(next)}`,
    extra: [by, fmt.dateTime(at), reason].filter(Boolean).join(' · '),
  } as const;
}
