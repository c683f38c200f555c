import ArrowLeftRight from 'lucide-react-native/icons/arrow-left-right';

import { apiErrorMessage } from '@/client/http/errors';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Button } from '@/kit/controls/Button';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { notify } from '@/platform/notices';
import { useMode } from '@/shell/modeContext';

/** The way back to the choice of how the device is used. */
export function SwitchMode() {
  const wipe = useTerminalAuth((session) => session.wipe);
  const { resetMode } = useMode();
  const { confirm, confirmSheet } = useConfirm();
  const switchDevice = async () => {
    try {
      await wipe();
      await resetMode();
    } catch (error) {
      notify('error', 'The device could not be switched', apiErrorMessage(error));
    }
  };
  const ask = () =>
    confirm({
      title: 'Switch this device?',
      subtitle: 'Settings · Device',
      message:
        'Signs out and returns to the first screen so you can choose Online or Offline again. Unsent offline sales stay on this device until this workspace is signed in again.',
      confirmLabel: 'Switch device',
      onConfirm: () => void switchDevice(),
    });
  return (
    <>
      <Button full variant="danger" icon={ArrowLeftRight} label="Switch device mode" onPress={ask} />
      {confirmSheet}
    </>
  );
}
