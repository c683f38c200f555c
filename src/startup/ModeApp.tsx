import { Fragment } from 'react';

import { useMode } from '@/shell/modeContext';

import { AppStack } from './AppStack';
import { LocalSessionBridge } from './LocalSessionBridge';
import { OnlineModeScreen } from './OnlineModeScreen';
import { AuthGate } from './signin/AuthGate';
import { RecoveryCodeGate } from './signin/RecoveryCodeGate';
import { StoreProvider } from './store/StoreProvider';

// A release must not hold this code: the bundler drops the branch together with what it requires.
const LocalShop =
  process.env.EXPO_PUBLIC_GALLERY === '1'
    ? (require('./JourneysShop') as typeof import('./JourneysShop')).JourneysShop
    : Fragment;

export function ModeApp() {
  const { mode } = useMode();
  if (mode === 'online') return <OnlineModeScreen />;
  return (
    <AuthGate>
      <RecoveryCodeGate>
        <StoreProvider>
          <LocalSessionBridge>
            <LocalShop>
              <AppStack />
            </LocalShop>
          </LocalSessionBridge>
        </StoreProvider>
      </RecoveryCodeGate>
    </AuthGate>
  );
}
