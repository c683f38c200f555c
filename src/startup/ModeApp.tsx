import { QueryClientProvider } from '@tanstack/react-query';
import { Fragment } from 'react';

import { queryClient } from '@/client/cache/queryClient';
import { LayerHost } from '@/kit/sheets/LayerHost';
import { useMode } from '@/shell/modeContext';

import { AppStack } from './AppStack';
import { OnlineModeScreen } from './OnlineModeScreen';

// A release must not hold this code: the bundler drops the branch together with what it requires.
const LocalShop =
  process.env.EXPO_PUBLIC_GALLERY === '1'
    ? (require('./JourneysShop') as typeof import('./JourneysShop')).JourneysShop
    : Fragment;

export function ModeApp() {
  const { mode } = useMode();
  return (
    <QueryClientProvider client={queryClient}>
      <LayerHost>
        {mode === 'online' ? (
          <OnlineModeScreen />
        ) : (
          <LocalShop>
            <AppStack />
          </LocalShop>
        )}
      </LayerHost>
    </QueryClientProvider>
  );
}
