import { Stack, useIsFocused, usePathname, useRouter, type Href } from 'expo-router';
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
  const canvas = useThemeColor('color-canvas');
  useCatalogSync();
  useConnectivityDrain();
  useBrowserBack();
  const tablet = useDeviceLayout() === 'tablet';
  return (
    <>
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
      <WorkInHand />
    </>
  );
}

/** Whoever was typing when the device was locked, or their session ended, goes on with that. */
function WorkInHand() {
  const router = useRouter();
  const isBack = useTerminalAuth(({ user }) => user !== null);
  const isSigningIn = usePathname() === '/online/login';
  useEffect(() => {
    const page = isBack && !isSigningIn ? pageInWork() : undefined;
    if (page !== undefined) router.push(page as Href);
  }, [router, isBack, isSigningIn]);
  return null;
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
