import { useMode } from '@/shell/modeContext';

import { Pages } from './Pages';
import { AuthGate } from './signin/AuthGate';

export function ModeApp() {
  const { mode } = useMode();
  if (mode === 'online') return <Pages />;
  return (
    <AuthGate>
      <Pages />
    </AuthGate>
  );
}
