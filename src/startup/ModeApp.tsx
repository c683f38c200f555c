import { QueryClientProvider } from '@tanstack/react-query';

import { queryClient } from '@/client/cache/queryClient';
import { LayerHost } from '@/kit/sheets/LayerHost';
import { useMode } from '@/shell/modeContext';

import { AppStack } from './AppStack';
import { OnlineModeScreen } from './OnlineModeScreen';

export function ModeApp() {
  const { mode } = useMode();
  return (
    <QueryClientProvider client={queryClient}>
      <LayerHost>{mode === 'online' ? <OnlineModeScreen /> : <AppStack />}</LayerHost>
    </QueryClientProvider>
  );
}
