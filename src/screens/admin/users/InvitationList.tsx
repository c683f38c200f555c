import Mail from 'lucide-react-native/icons/mail';

import type { InvitationRow } from '@/client/admin/invitations';
import { useCancelInvitation, useResendInvitation } from '@/client/admin/useUsers';
import { ListPage, type ListPageProps } from '@/kit/listing/ListPage';
import { useOpened } from '@/kit/listing/useOpened';
import { RecordDrawer, type RecordAction } from '@/kit/records/RecordDrawer';
import { fmt } from '@/rules/fmt';

const STATES = {
  pending: { label: 'Pending', tone: 'warning', badge: 'amber' },
  accepted: { label: 'Accepted', tone: 'success', badge: 'green' },
  expired: { label: 'Expired', tone: 'danger', badge: 'red' },
} as const;

interface InvitationListProps<Filters> extends Pick<
  ListPageProps<InvitationRow, Filters>,
  'desc' | 'add' | 'list' | 'query' | 'segments'
> {
  place: string;
  mayManage: boolean;
}

/** Who has been invited, and what can still be done about it. */
export function InvitationList<Filters extends object>({ place, mayManage, ...page }: InvitationListProps<Filters>) {
  const resend = useResendInvitation();
  const cancel = useCancelInvitation();
  const [opened, setOpened] = useOpened(page.query.data?.rows);

  const actionsOf = ({ id, email }: InvitationRow): RecordAction[] => [
    {
      key: 'cancel',
      label: 'Cancel invite',
      variant: 'danger',
      question: {
        title: 'Cancel Invitation',
        message: `The invitation for ${email} will be revoked and their link will stop working.`,
        confirmLabel: 'Cancel invitation',
      },
      onPress: () => cancel.mutate(id),
    },
    {
      key: 'resend',
      label: 'Resend',
      variant: 'primary',
      disabled: resend.isPending,
      onPress: () => resend.mutate(id),
    },
  ];

  return (
    <>
      <ListPage
        {...page}
        row={invitationRow}
        cols={[1.4, 1.6, 1.2]}
        onOpen={setOpened}
        empty={{
          title: 'No pending invitations',
          subtitle: 'Invitations you send appear here until accepted.',
        }}
      />
      <RecordDrawer
        place={place}
        detail={
          opened && {
            ...detailOf(opened),
            actions: mayManage && opened.state !== 'accepted' ? actionsOf(opened) : [],
          }
        }
        onClose={() => setOpened(null)}
      />
    </>
  );
}

function invitationRow({ name, email, role, invitedBy, expiresAt, state }: InvitationRow) {
  const { label, tone } = STATES[state];
  return {
    icon: Mail,
    tone: state === 'expired' ? 'danger' : 'warning',
    title: name || email,
    meta: email,
    extra: [role, invitedBy && `by ${invitedBy}`].filter(Boolean).join(' · '),
    value: expiresAt === null ? undefined : `Exp ${fmt.dateShort(expiresAt)}`,
    pill: label,
    pillTone: tone,
    muted: state === 'expired',
  } as const;
}

function detailOf({ name, email, role, invitedBy, createdAt, expiresAt, state }: InvitationRow) {
  const { label, badge } = STATES[state];
  return {
    title: name || email,
    badges: [{ label, tone: badge }],
    rows: [
      { k: 'Email', v: email },
      { k: 'Role', v: role ?? '' },
      { k: 'Invited by', v: invitedBy ?? '' },
      { k: 'Sent', v: createdAt === null ? '' : fmt.dateShort(createdAt) },
      { k: 'Expires', v: expiresAt === null ? '' : fmt.dateShort(expiresAt) },
    ],
  };
}
