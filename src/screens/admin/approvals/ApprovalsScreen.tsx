import ClipboardCheck from 'lucide-react-native/icons/clipboard-check';
import { useState } from 'react';

import { approvalTypesFor, type Approval } from '@/client/admin/approvals';
import { useApprovals } from '@/client/admin/useApprovals';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ListPage } from '@/kit/listing/ListPage';
import { shownAs } from '@/kit/listing/listView';
import { useListState } from '@/kit/listing/useListState';
import { counted, fmt, peso } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { ApprovalDrawer } from './ApprovalDrawer';

export function ApprovalsScreen() {
  const types = approvalTypesFor(useTerminalAuth(({ user }) => user));
  const list = useListState({ type: '' });
  const { page } = list;
  const approvals = useApprovals(list.filters.type, page);
  const [opened, setOpened] = useState<Approval | null>(null);

  return (
    <OnlineScreen title="Approvals">
      <ListPage
        desc="Requests waiting on your decision"
        list={list}
        query={shownAs(approvals, ({ items, lastPage }) => {
          const rows = items.filter(({ type }) => types.some(({ key }) => key === type));
          return { rows, total: rows.length, page, lastPage };
        })}
        segments={{
          of: 'type',
          options: [{ key: '', label: 'All' }, ...types.map(({ key, label }) => ({ key, label }))],
        }}
        row={approvalRow}
        keyOf={({ type, id }) => `${type}:${id}`}
        cols={[1, 1.6, 1.8]}
        onOpen={setOpened}
        count={({ total, lastPage }) => (lastPage === 1 ? counted(total, 'request') : '')}
        empty={{ title: 'Nothing to review', subtitle: 'Pending requests from cashiers show up here.' }}
      />
      <ApprovalDrawer approval={opened} onClose={() => setOpened(null)} />
    </OnlineScreen>
  );
}

function approvalRow({ referenceNo, description, requestedBy, requestedAt, amount, typeLabel }: Approval) {
  return {
    icon: ClipboardCheck,
    tone: 'warning',
    title: referenceNo ?? description ?? '—',
    meta: [requestedBy ?? 'Someone', fmt.dateTime(requestedAt)].filter(Boolean).join(' · '),
    extra: referenceNo === null ? undefined : (description ?? undefined),
    value: amount === null ? undefined : peso(amount),
    pill: typeLabel,
  } as const;
}
