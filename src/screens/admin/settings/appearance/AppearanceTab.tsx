import { KvRows } from '@/kit/settings/KvRows';
import { Section } from '@/kit/settings/Section';
import { SettingsPage } from '@/kit/settings/SettingsPage';
import { isLocalBackend } from '@/rules/activeMode';

import { SwitchMode } from './SwitchMode';
import { ThemeCards } from './ThemeCards';
import { useTerminalLine } from './useTerminalLine';

export function AppearanceTab() {
  const mode = isLocalBackend() ? 'Offline · This device' : 'Online · Quorvel account';
  return (
    <SettingsPage>
      <Section title="Theme">
        <ThemeCards />
      </Section>
      <Section title="Device mode">
        <KvRows
          rows={[
            { k: 'Mode', v: mode },
            { k: 'Terminal', v: useTerminalLine() },
          ]}
        />
        {!isLocalBackend() && <SwitchMode />}
      </Section>
    </SettingsPage>
  );
}
