import ClipboardCheck from 'lucide-react-native/icons/clipboard-check';
import { useState } from 'react';
import { View } from 'react-native';

import { approvalTypesFor, type Approval } from '@/client/admin/approvals';
import { useApprovals } from '@/client/admin/useApprovals';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Listing } from '@/kit/listing/Listing';
import { ListingIntro } from '@/kit/listing/ListingIntro';
import { listingOf } from '@/kit/listing/listingOf';
import { ListingRow, type ListingRowProps } from '@/kit/listing/ListingRow';
import { counted, fmt, peso } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { ApprovalDrawer } from './ApprovalDrawer';

export function ApprovalsScreen() {
  return (
    <OnlineScreen title="Approvals">
      <Inbox />
    </OnlineScreen>
  );
}

function Inbox() {
  const user = useTerminalAuth((session) => session.user);
  const [type, setType] = useState('');
  const [page, setPage] = useState(1);
  const [opened, setOpened] = useState<Approval | null>(null);
  const approvals = useApprovals(type, page);
  const { data } = approvals;

  const types = approvalTypesFor(user);
  const shown = (data?.items ?? []).filter((approval) => types.some(({ key }) => key === approval.type));
  const open = (key: string) => setOpened(shown.find((approval) => approvalKey(approval) === key) ?? null);
  const chooseType = (key: string) => {
    setType(key);
    setPage(1);
  };

  return (
    <View style={{ flex: 1 }}>
      <ListingIntro desc="Requests waiting on your decision" />
      <Listing
        segments={{
          value: type,
          options: [{ key: '', label: 'All' }, ...types.map(({ key, label }) => ({ key, label }))],
          onChange: chooseType,
        }}
        {...listingOf(approvals)}
        empty={{ title: 'Nothing to review', subtitle: 'Pending requests from cashiers show up here.' }}
        data={shown}
        keyExtractor={approvalKey}
        renderItem={({ item }) => <ListingRow {...approvalRow(item)} onPress={open} />}
        count={data?.lastPage === 1 ? counted(shown.length, 'request') : undefined}
        pager={{ page, lastPage: data?.lastPage ?? 1, onChange: setPage }}
        cols={[1, 1.6, 1.8]}
      />
      <ApprovalDrawer approval={opened} onClose={() => setOpened(null)} />
    </View>
  );
}

function approvalKey({ type, id }: Approval): string {
  return `${type}:${id}`;
}

function approvalRow(approval: Approval): ListingRowProps {
  const { referenceNo, description, requestedBy, requestedAt, amount, typeLabel } = approval;
  return {
    id: approvalKey(approval),
    icon: ClipboardCheck,
    tone: 'warning',
    title: referenceNo ?? description ?? '—',
    meta: [requestedBy ?? 'Someone', fmt.dateTime(requestedAt)].filter(Boolean).join(' · '),
    extra: referenceNo === null ? undefined : (description ?? undefined),
    value: amount === null ? undefined : peso(amount),
    pill: typeLabel,
  };
}
