import { Fragment } from 'react';

import { useMode } from '@/shell/modeContext';

import { AppStack } from './AppStack';
import { LocalSessionBridge } from './LocalSessionBridge';
import { OnlineGate } from './online/OnlineGate';
import { AuthGate } from './signin/AuthGate';
import { StoreProvider } from './store/StoreProvider';

// A release must not hold this code: the bundler drops the branch together with what it requires.
const Journeys =
  process.env.EXPO_PUBLIC_GALLERY === '1'
    ? (require('./JourneysShop') as typeof import('./JourneysShop')).JourneysShop
    : Fragment;

export function ModeApp() {
  const { mode } = useMode();
  if (mode === 'online') {
    return (
      <OnlineGate>
        <Journeys>
          <AppStack />
        </Journeys>
      </OnlineGate>
    );
  }
  return (
    <AuthGate>
      <StoreProvider>
        <LocalSessionBridge>
          <Journeys>
            <AppStack />
          </Journeys>
        </LocalSessionBridge>
      </StoreProvider>
    </AuthGate>
  );
}
