/*
 * Shows one request and sends the decision on it. Whether a decision needs an approver's PIN
 * depends on the person's rights and on an earlier refusal by the server, and that answer drives
 * the labels, the disabled buttons, the PIN field and the data sent. A refusal of someone's own
 * request doesn't end the matter: it turns on the PIN for that decision, and the same button can
 * be pressed again.
 */
import { useState } from 'react';
import { View } from 'react-native';

import type { Approval } from '@/client/admin/approvals';
import { isOwnRequest, useReviewApproval } from '@/client/admin/useApprovals';
import { useOffline } from '@/client/http/useOffline';
import type { DrawerModel } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { Input } from '@/kit/fields/Input';
import { SecretField } from '@/kit/fields/SecretField';
import { usePinQuestion } from '@/kit/fields/usePinQuestion';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { notify } from '@/platform/notices';
import { fmt, peso } from '@/rules/fmt';

interface ApprovalDrawerProps {
  /** The drawer is open while there is one. */
  approval: Approval | null;
  onClose: () => void;
}

/** A request and its approval. Someone who may not decide hands the device to somebody who may. */
export function ApprovalDrawer({ approval, onClose }: ApprovalDrawerProps) {
  // With no approval, `Decision` is unmounted, so the note, the PIN and the remembered refusal are
  // gone when the drawer opens again.
  return approval && <Decision approval={approval} onClose={onClose} />;
}

function Decision({ approval, onClose }: ApprovalDrawerProps & { approval: Approval }) {
  const { tablet } = useShellLayout();
  const offline = useOffline();
  // The hook holds the PIN next to the write it belongs to, so `isShort` and `isBusy` speak of the
  // same question that `send` submits.
  const { pin, setPin, isShort, isBusy, send } = usePinQuestion(useReviewApproval());
  const [note, setNote] = useState('');
  /** The decision that this person may not take alone: approving a request of their own, but not taking it back. */
  const [refused, setRefused] = useState<boolean | null>(null);

  // Without the right to review, both decisions need a PIN. Otherwise only the refused one does:
  // after approving was refused, `refused` is true, so `needsPin(true)` holds while rejecting
  // still works without a PIN. The initial null equals neither decision.
  const needsPin = (approve: boolean) => !approval.canReview || approve === refused;
  // A short PIN blocks only a decision that needs one, but being offline blocks both.
  const isBlocked = (approve: boolean) => offline || (needsPin(approve) && isShort);
  // Rejecting needs a reason, and a note of blanks doesn't count. The check comes before `send`,
  // so nothing leaves the device without one. Approving takes an empty note.
  const decide = (approve: boolean) => {
    if (!approve && note.trim() === '') {
      notify('error', 'Add a reason to reject');
      return;
    }
    // Spreading false adds nothing, so `pin` is absent from a decision that doesn't need it, even
    // if one was typed for the other.
    const review = { approval, approve, note, ...(needsPin(approve) && { pin }) };
    // Only the error for a person's own request changes the state here. It marks this decision as
    // refused, which brings up the PIN field and renames the button to 'Approve with PIN' or
    // 'Reject with PIN'.
    send(review, onClose, (error) => isOwnRequest(error) && setRefused(approve));
  };
  // Uses the same test as the sending, so a label promises a PIN exactly when one will be sent.
  const labelOf = (name: string, approve: boolean) => (needsPin(approve) ? `${name} with PIN` : name);
  const actions: DrawerModel['actions'] = [
    {
      key: 'reject',
      label: labelOf('Reject', false),
      variant: 'danger',
      disabled: isBlocked(false) || isBusy,
      onPress: () => decide(false),
    },
    {
      key: 'approve',
      label: labelOf('Approve', true),
      variant: 'primary',
      disabled: isBlocked(true),
      loading: isBusy,
      onPress: () => decide(true),
    },
  ];

  return (
    <TransactionDetailDrawer model={{ ...requestDetail(approval), actions }} tablet={tablet} onClose={onClose}>
      <Input
        multiline
        accessibilityLabel="Note"
        placeholder="Note (required to reject)"
        value={note}
        onChangeText={setNote}
        style={{ height: 84 }}
      />
      {(needsPin(true) || needsPin(false)) && (
        <View style={{ gap: 8 }}>
          <Text size={13} color="color-text-muted">
            You can't approve this yourself. Ask a manager or administrator to enter their PIN.
          </Text>
          <SecretField
            alone
            accessibilityLabel="Approver PIN"
            placeholder="Approver PIN"
            value={pin}
            onChangeText={setPin}
          />
        </View>
      )}
      {offline && (
        <Text size={13} color="color-warning">
          Reconnect to review requests.
        </Text>
      )}
    </TransactionDetailDrawer>
  );
}

/**
 * Turns a request into what the general drawer can show. A null description, detail or amount
 * leaves its row out, while an amount of 0 is still shown, since only null is tested. The row for
 * the requester stays even without a name and is then blank.
 */
function requestDetail(approval: Approval): DrawerModel {
  const { typeLabel, referenceNo, requestedAt, requestedBy, description, detail, amount } = approval;
  return {
    title: typeLabel,
    ref: referenceNo ?? undefined,
    date: fmt.dateTime(requestedAt),
    badges: [],
    items: [],
    totals: amount === null ? [] : [{ k: 'Amount', v: peso(amount), big: true, tone: 'ok' }],
    sections: [
      {
        rows: [
          { k: 'Requested by', v: requestedBy ?? '' },
          ...(description === null ? [] : [{ k: 'Description', v: description }]),
          ...(detail === null ? [] : [{ k: 'Details', v: detail }]),
        ],
      },
    ],
  };
}
