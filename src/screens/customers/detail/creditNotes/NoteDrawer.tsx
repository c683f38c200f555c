import { useState } from 'react';

import type { CreditNote } from '@/client/customers/creditNotes';
import { NO_REASON, type ReasonDraft } from '@/client/customers/ReasonDraft';
import { useVoidCreditNote } from '@/client/customers/useCreditNotes';
import { useOffline } from '@/client/http/useOffline';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { DrawerModel } from '@/kit/drawer/DrawerModel';
import { TransactionDetailDrawer } from '@/kit/drawer/TransactionDetailDrawer';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { peso } from '@/rules/fmt';
import { ReasonForm } from '@/screens/customers/detail/ReasonForm';

import { ApplyNote } from './ApplyNote';

interface NoteDrawerProps {
  customerId: string;
  /** The drawer is open while this is set. */
  note: CreditNote | null;
  onClose: () => void;
}

/** A credit note, which can pay a document or be voided from here. */
export function NoteDrawer({ note, ...rest }: NoteDrawerProps) {
  return note && <OpenNote key={note.id} note={note} {...rest} />;
}

/** Notes in these states can't be voided any more. */
const SPENT = new Set(['void', 'applied', 'fully_applied']);

function OpenNote({ customerId, note, onClose }: { customerId: string; note: CreditNote; onClose: () => void }) {
  const { tablet } = useShellLayout();
  const { user } = useTerminalAuth();
  const offline = useOffline();
  const write = useVoidCreditNote(note);
  const [voiding, setVoiding] = useState<ReasonDraft | null>(null);
  const mayApply = note.usable && userHasPermission(user, 'credit_notes.apply');
  const mayVoid = !SPENT.has(note.status) && userHasPermission(user, 'credit_notes.void');
  const name = note.no ?? 'Credit note';
  const model: DrawerModel = {
    title: 'Credit note',
    ref: note.no ?? '',
    badges: [],
    items: [],
    totals: [
      { k: 'Amount', v: peso(note.amount) },
      { k: 'Remaining', v: peso(note.remaining), tone: 'ok', big: true, divider: true },
    ],
    actions: mayVoid
      ? [
          {
            key: 'void',
            label: 'Void credit note',
            variant: 'danger',
            disabled: offline,
            onPress: () => setVoiding(NO_REASON),
          },
        ]
      : [],
  };
  return (
    <>
      <TransactionDetailDrawer model={model} tablet={tablet} onClose={onClose}>
        {mayApply && <ApplyNote customerId={customerId} note={note} onApplied={onClose} />}
        {!mayApply && !mayVoid && (
          <Text size={13} color="color-text-muted">
            Nothing to do with this credit note.
          </Text>
        )}
      </TransactionDetailDrawer>
      <RecordSheet name="void" start={voiding} onChange={setVoiding}>
        {(start, close) => (
          <ReasonForm
            danger
            // After a lock, the note is no longer open.
            secret
            start={start}
            title="Void credit note"
            about={`${name} · ${peso(note.remaining)}`}
            minReason={5}
            confirmLabel="Void credit note"
            write={write}
            onClose={close}
            onDone={onClose}
          />
        )}
      </RecordSheet>
    </>
  );
}
