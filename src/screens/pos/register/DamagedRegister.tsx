import { View } from 'react-native';

import { useWrite } from '@/client/cache/useWrite';
import { repairRegister } from '@/client/register/repairRegister';
import { Note } from '@/kit/display/Note';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { isLocalBackend } from '@/rules/activeMode';

/** What the register can't do without its own database, and the way to a new one. */
export function DamagedRegister() {
  const repair = useWrite(repairRegister, [], 'Register repaired', 'Could not repair the register');
  const { confirm, confirmSheet } = useConfirm();
  const [missing, lost] = isLocalBackend()
    ? ['print receipts', 'Your products, sales and stock are not affected.']
    : [
        'print receipts or sell without a connection',
        'Sales that were made without a connection and have not reached the server yet may be lost.',
      ];
  const ask = () =>
    confirm({
      title: 'Repair the register?',
      message: `${lost} You may have to set up the receipt printer and enter an unsaved delivery again.`,
      confirmLabel: 'Repair register',
      onConfirm: () => repair.mutate(),
    });
  return (
    <View style={{ padding: 10 }}>
      <Note
        tone="danger"
        text={`The register’s data on this device is damaged. Repair it to ${missing}.`}
        action={{ label: repair.isPending ? 'Repairing…' : 'Repair', onPress: ask }}
      />
      {confirmSheet}
    </View>
  );
}
