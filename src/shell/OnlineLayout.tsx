import { Stack, useIsFocused, useRouter, type Href } from 'expo-router';
import { useEffect, useState, type PropsWithChildren, type ReactElement, type ReactNode } from 'react';

import { useCatalogSync } from '@/client/register/useCatalog';
import { useConnectivityDrain } from '@/client/register/useConnectivityDrain';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ErrorBoundary } from '@/kit/ErrorBoundary';
import { pageInWork } from '@/kit/form/drafts';
import { useThemeColor } from '@/kit/theme/tokens';

import { OnlineShell } from './OnlineShell';
import { ProblemScreen } from './ProblemScreen';
import { useBrowserBack } from './useBrowserBack';
import { useDeviceLayout } from './useDeviceLayout';

/** The frame of every screen under "/online". */
export function OnlineLayout() {
  const router = useRouter();
  const canvas = useThemeColor('color-canvas');
  useCatalogSync();
  useConnectivityDrain();
  useBrowserBack();
  // Whoever was typing when the device was locked goes on with that.
  useEffect(() => {
    const page = pageInWork();
    if (page !== undefined) router.push(page as Href);
  }, [router]);
  const tablet = useDeviceLayout() === 'tablet';
  return (
    <OnlineShell>
      <Stack
        screenLayout={asOneOfMany}
        screenOptions={{
          headerShown: false,
          contentStyle: { backgroundColor: canvas },
          animation: tablet ? 'none' : 'default',
        }}
      />
    </OnlineShell>
  );
}

function asOneOfMany({ children }: { children: ReactElement }) {
  return <OneOfMany>{children}</OneOfMany>;
}

/**
 * A screen that can't be drawn leaves the navigation around it at work. What waits below another one is drawn anew when
 * the shop comes to write amounts and dates otherwise.
 */
function OneOfMany({ children }: PropsWithChildren) {
  const focused = useIsFocused();
  const formats = useTerminalAuth(({ user }) => {
    const { currency, date_format, timezone } = user?.tenant.preferences ?? {};
    return JSON.stringify([currency, date_format, timezone]);
  });
  const [drawnIn, setDrawnIn] = useState(formats);
  if (!focused && drawnIn !== formats) setDrawnIn(formats);
  return (
    <ErrorBoundary key={drawnIn} frame={asScreen}>
      {children}
    </ErrorBoundary>
  );
}

function asScreen(problem: ReactNode) {
  return <ProblemScreen>{problem}</ProblemScreen>;
}
