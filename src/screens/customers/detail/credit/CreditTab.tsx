import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { useState } from 'react';
import { View } from 'react-native';

import type { CustomerAccount } from '@/client/customers/customers';
import { useCustomerCredit } from '@/client/customers/useCredit';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Note } from '@/kit/display/Note';
import { Segments } from '@/kit/listing/Segments';
import { PickSheet } from '@/kit/picker/PickSheet';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { useShellLayout } from '@/kit/shellLayout';

import { Aging } from './Aging';
import { CreditActionForm, heldDocuments, newAction, type CreditAction } from './CreditActionForm';
import { CreditSettingsSheet } from './CreditSettingsSheet';
import { History } from './History';
import { Ledger } from './Ledger';
import { LedgerStatement } from './LedgerStatement';

const SEGMENTS = [
  { key: 'ledger', label: 'Ledger' },
  { key: 'aging', label: 'Aging' },
  { key: 'statement', label: 'Statement' },
  { key: 'history', label: 'Change History' },
] as const;

type Segment = (typeof SEGMENTS)[number]['key'];

/** What the customer owes and why, and how much they may owe. */
export function CreditTab({ customer }: { customer: CustomerAccount }) {
  const { id, name, creditHold } = customer;
  const { tablet } = useShellLayout();
  const mayManage = useTerminalAuth(({ user }) => userHasPermission(user, 'customers.update'));
  const account = useCustomerCredit(id);
  const [segment, setSegment] = useState<Segment>('ledger');
  const [choosing, setChoosing] = useState(false);
  const [setting, setSetting] = useState(false);
  const [action, setAction] = useState<CreditAction | null>(null);
  const { onHold, holdReason } = account.data ?? { onHold: creditHold, holdReason: null };

  return (
    <>
      {onHold && (
        <View collapsable={false} accessibilityRole="alert" accessibilityLiveRegion="assertive">
          <Note
            tone="danger"
            text={`On credit hold — ${heldDocuments()} are blocked until it is lifted.${holdReason ? ` (${holdReason})` : ''}`}
          />
        </View>
      )}
      <View style={{ flexDirection: tablet ? 'row' : 'column', flexWrap: tablet ? 'wrap' : 'nowrap', gap: 10 }}>
        <Segments inline={tablet} options={SEGMENTS} value={segment} onChange={(key) => setSegment(key as Segment)} />
        {mayManage && (
          <View style={{ marginLeft: 'auto', justifyContent: 'center' }}>
            <ActionButton icon={ChevronDown} label="Manage credit" onPress={() => setChoosing(true)} />
          </View>
        )}
      </View>
      {segment === 'ledger' && (
        <Ledger
          customerId={id}
          onReverse={mayManage ? (entry) => setAction(newAction({ kind: 'reverse', entry })) : undefined}
        />
      )}
      {segment === 'aging' && <Aging customerId={id} />}
      {segment === 'statement' && <LedgerStatement customer={customer} />}
      {segment === 'history' && <History customerId={id} />}
      <PickSheet
        visible={choosing}
        title="Manage credit"
        subtitle={name}
        searchable={false}
        items={[
          { id: 'settings', label: 'Credit settings' },
          { id: 'hold', label: onHold ? 'Lift credit hold' : 'Place on credit hold' },
          { id: 'adjust', label: 'Post an adjustment' },
        ]}
        value=""
        onPick={(kind) => {
          if (kind === 'hold') setAction(newAction({ kind: onHold ? 'lift' : 'hold' }));
          else if (kind === 'adjust') setAction(newAction({ kind }));
          else setSetting(true);
        }}
        onClose={() => setChoosing(false)}
      />
      <CreditSettingsSheet visible={setting} customerId={id} onClose={() => setSetting(false)} />
      <RecordSheet start={action} onChange={setAction}>
        {(start, end) => <CreditActionForm customerId={id} start={start} onClose={end} />}
      </RecordSheet>
    </>
  );
}
