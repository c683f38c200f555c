import { Fragment, useContext, useEffect } from 'react';

import { useMode } from '@/shell/modeContext';

import { AppStack } from './AppStack';
import { Gate } from './Gate';
import { LocalSessionBridge } from './LocalSessionBridge';
import { OnlineGate } from './online/OnlineGate';
import { readAhead } from './readAhead';
import { SessionContext } from './signin/sessionContext';
import { StoreProvider } from './store/StoreProvider';
import { workHere } from './workHere';

// A release must not contain this code: the bundler removes the branch together with what it requires.
const Journeys =
  process.env.EXPO_PUBLIC_GALLERY === '1'
    ? (require('./JourneysShop') as typeof import('./JourneysShop')).JourneysShop
    : Fragment;

/** What lies around every page. */
export function PagesLayout() {
  const { mode } = useMode();
  const session = useContext(SessionContext);
  if (mode === 'online') {
    return (
      <OnlineGate>
        <Journeys>
          <AppStack />
        </Journeys>
      </OnlineGate>
    );
  }
  // Nothing of the shop is drawn while the device is locked, and everything is drawn again after each unlock.
  if (!session) return <Locked />;
  return (
    <StoreProvider>
      <Gate open={workHere} waiting="">
        {() => (
          <LocalSessionBridge>
            <Journeys>
              <AppStack />
            </Journeys>
          </LocalSessionBridge>
        )}
      </Gate>
    </StoreProvider>
  );
}

/** Whoever unlocks the device waits for less. */
function Locked() {
  useEffect(readAhead, []);
  return null;
}
