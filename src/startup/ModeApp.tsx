import { useMode } from '@/shell/modeContext';

import { AppStack } from './AppStack';
import { OnlineModeScreen } from './OnlineModeScreen';

export function ModeApp() {
  return useMode().mode === 'online' ? <OnlineModeScreen /> : <AppStack />;
}
