import Upload from 'lucide-react-native/icons/upload';
import { View } from 'react-native';

import { CenteredPage } from '@/kit/CenteredPage';
import { Button } from '@/kit/controls/Button';
import { Note } from '@/kit/display/Note';
import { ErrorState } from '@/kit/ErrorState';
import { ConfirmSheet } from '@/kit/sheets/ConfirmSheet';
import { LayerHost } from '@/kit/sheets/LayerHost';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import {
  closeDataWork,
  eraseDevice,
  pickBackup,
  restorePicked,
  useDataWork,
} from '@/screens/admin/settings/backup/dataWork';
import { restoreQuestion } from '@/screens/admin/settings/backup/restoreQuestion';

const GONE =
  'Without a backup, all products, sales, customers, stock and user accounts of this device are gone for good.';

const WAYS_ON = {
  damaged: {
    text: 'Restore your latest backup, or erase this device and start over.',
    label: 'Erase this device',
    title: 'Erase this device?',
    confirmLabel: 'Erase everything',
  },
  lost: {
    text: 'Restore your latest backup, or start over.',
    label: 'Start over',
    title: 'Start over?',
    confirmLabel: 'Start over',
  },
};

interface RescuePageProps {
  /** Whether the data can't be read, or is gone. */
  shop: keyof typeof WAYS_ON;
  title?: string;
  message: string;
  onRetry: () => void;
}

/** What people can do when a shop's data can't be opened. It needs no PIN, because it shows none of that data. */
export function RescuePage({ shop, title, message, onRetry }: RescuePageProps) {
  const { task, running, outcome, picked } = useDataWork();
  const { confirm, confirmSheet } = useConfirm();
  const { text, label, ...question } = WAYS_ON[shop];
  const ask = () => confirm({ ...question, message: GONE, onConfirm: () => void eraseDevice(null) });
  return (
    <LayerHost>
      <CenteredPage>
        <ErrorState title={title} message={message} onRetry={onRetry} />
        <View style={{ gap: SPACE.md }}>
          <Text color="color-text-muted" style={{ textAlign: 'center' }}>
            {text}
          </Text>
          <Button
            full
            icon={Upload}
            label="Restore from backup"
            loading={running && task === 'pick'}
            disabled={running}
            onPress={() => void pickBackup()}
          />
          <Button full variant="secondary" label={label} disabled={running} onPress={ask} />
          {outcome && <Note {...outcome} />}
        </View>
      </CenteredPage>
      <ConfirmSheet
        visible={picked !== null}
        title="Restore backup?"
        message={picked ? restoreQuestion(picked.backup) : ''}
        confirmLabel="Restore"
        onConfirm={() => void restorePicked(null)}
        onClose={closeDataWork}
      />
      {confirmSheet}
    </LayerHost>
  );
}
