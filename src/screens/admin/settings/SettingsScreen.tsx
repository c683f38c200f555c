import { useShellLayout } from '@/kit/shellLayout';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { SettingsIndex } from './SettingsIndex';
import { SettingsTabs } from './SettingsTabs';

export function SettingsScreen() {
  const { tablet } = useShellLayout();
  return <OnlineScreen title="Settings">{tablet ? <SettingsTabs /> : <SettingsIndex />}</OnlineScreen>;
}
