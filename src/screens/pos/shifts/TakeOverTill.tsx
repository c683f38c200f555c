import ShieldAlert from 'lucide-react-native/icons/shield-alert';
import { useState } from 'react';
import { View } from 'react-native';

import type { useCloseSession } from '@/client/register/usePos';
import { userDisplayName } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Button } from '@/kit/controls/Button';
import { Field } from '@/kit/fields/Field';
import { PinQuestion } from '@/kit/fields/PinQuestion';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import type { PosSession } from '@/rules/records/PosSession';
import { readNumber } from '@/rules/readNumber';
import { AmountInput } from '@/kit/fields/AmountInput';

interface TakeOverTillProps {
  /** Somebody else's shift, which is still open on this till. */
  shift: PosSession;
  write: ReturnType<typeof useCloseSession>;
  onClosed: () => void;
}

/** An administrator counts the drawer and closes the shift that someone left open. */
export function TakeOverTill({ shift, write, onClosed }: TakeOverTillProps) {
  const colors = useThemeColors();
  const [counted, setCounted] = useState('');
  const user = useTerminalAuth((session) => session.user);
  const closingCash = readNumber(counted, 'unreadable');
  const action = 'Close their shift & open mine';
  const closeAsOwner = () => {
    if (closingCash === 'unreadable') return;
    const notes = `Closed by ${userDisplayName(user)}`;
    write.mutate({ sessionId: shift.id, closingCash, notes }, { onSuccess: onClosed });
  };
  return (
    <View
      style={{
        gap: 12,
        padding: 14,
        borderRadius: 12,
        borderWidth: 1,
        borderColor: colors['color-warning'],
        backgroundColor: colors['color-warning-soft'],
      }}
    >
      <View style={{ flexDirection: 'row', gap: 10 }}>
        <ShieldAlert size={20} color={colors['color-warning']} />
        <Text size={13} style={{ flex: 1, minWidth: 0 }}>
          <Text size={13} weight="bold">
            {cashierName(shift)}
          </Text>
          {` still has shift ${shift.session_no ?? ''} open on this till. ${
            user?.is_tenant_admin
              ? 'Count the drawer to close it.'
              : 'An administrator can count the drawer and close it with their PIN.'
          }`}
        </Text>
      </View>
      <Field label="Counted cash in drawer">
        <AmountInput editable={!write.isPending} value={counted} onChangeText={setCounted} />
      </Field>
      {user?.is_tenant_admin ? (
        <Button
          full
          label={action}
          disabled={closingCash === 'unreadable'}
          loading={write.isPending}
          onPress={closeAsOwner}
        />
      ) : (
        <PinQuestion
          labelled
          label="Administrator PIN"
          action={action}
          write={write}
          input={closingCash === 'unreadable' ? null : (adminPin) => ({ sessionId: shift.id, closingCash, adminPin })}
          onAllowed={onClosed}
        />
      )}
    </View>
  );
}

function cashierName({ cashier }: PosSession): string {
  const names = [cashier?.first_name, cashier?.last_name];
  return names.filter(Boolean).join(' ') || 'another user';
}
