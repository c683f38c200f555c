import { View } from 'react-native';

import { quietly, useWrite } from '@/client/cache/useWrite';
import { validateManagerPin } from '@/client/register/sales';
import { Button } from '@/kit/controls/Button';
import { PinQuestion } from '@/kit/fields/PinQuestion';
import { Text } from '@/kit/Text';

interface ManagerPinProps {
  /** What the manager approves. */
  children: string;
  onApproved: (managerId: string | null) => void;
  onCancel: () => void;
}

/** Asks a manager to approve a discount. */
export function ManagerPin({ children, onApproved, onCancel }: ManagerPinProps) {
  const check = useWrite(validateManagerPin, [], quietly, 'Approval failed');
  return (
    <View style={{ gap: 12 }}>
      <Text size={13} color="color-text-muted">
        {children}
      </Text>
      <PinQuestion
        autoFocus
        label="Manager's PIN"
        maxLength={10}
        action="Approve"
        write={check}
        input={(pin) => pin}
        onAllowed={({ manager_id: managerId }) => onApproved(managerId)}
      />
      <Button full variant="ghost" label="Cancel" onPress={onCancel} />
    </View>
  );
}
