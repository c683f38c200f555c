import { useState } from 'react';

import { useShellLayout } from '@/kit/shellLayout';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { SettingsIndex } from './SettingsIndex';
import { SettingsTabs } from './SettingsTabs';

export function SettingsScreen() {
  const { tablet } = useShellLayout();
  // Stays while the tablet is held upright.
  const [tab, setTab] = useState('');
  return (
    <OnlineScreen title="Settings">
      {tablet ? <SettingsTabs chosen={tab} onChoose={setTab} /> : <SettingsIndex />}
    </OnlineScreen>
  );
}
