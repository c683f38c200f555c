import Trash2 from 'lucide-react-native/icons/trash-2';
import { useEffect } from 'react';

import { useDb } from '@/devicedb/dbContext';
import { Button } from '@/kit/controls/Button';
import { Note } from '@/kit/display/Note';
import { Section } from '@/kit/settings/Section';
import { SettingsPage } from '@/kit/settings/SettingsPage';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { isOwner } from '@/rules/permissions';
import { useLocalSession } from '@/shell/localSessionContext';

import { eraseDevice, closeDataWork, useDataWork } from './dataWork';

export function EraseTab() {
  const { user } = useLocalSession();
  return (
    <SettingsPage>
      <Section
        title="Erase this device"
        sub="Start over, or switch this install to Online mode. Back up first — nothing carries over between modes."
      >
        {isOwner(user.permissions) ? <EraseAction /> : <Note text="Only the Owner can erase this device." />}
      </Section>
    </SettingsPage>
  );
}

function EraseAction() {
  const db = useDb();
  const { user } = useLocalSession();
  const { task, running, outcome } = useDataWork();
  const { confirm, confirmSheet } = useConfirm();
  useEffect(() => closeDataWork, []);
  const ask = () =>
    confirm({
      title: 'Erase this device?',
      subtitle: 'Settings · Erase',
      message:
        'This deletes ALL products, sales, customers, stock and user accounts on this device and returns to the first screen. Export a backup first. This cannot be undone.',
      confirmLabel: 'Erase everything',
      onConfirm: () => void eraseDevice({ db, user }),
    });
  return (
    <>
      <Button full variant="danger" icon={Trash2} label="Erase this device" disabled={running} onPress={ask} />
      {task === 'erase' && outcome && <Note {...outcome} />}
      {confirmSheet}
    </>
  );
}
