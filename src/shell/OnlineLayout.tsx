import { Stack, useRouter, type Href } from 'expo-router';
import { useEffect, type ReactElement, type ReactNode } from 'react';

import { useCatalogSync } from '@/client/register/useCatalog';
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
        screenLayout={withBoundary}
        screenOptions={{
          headerShown: false,
          contentStyle: { backgroundColor: canvas },
          animation: tablet ? 'none' : 'default',
        }}
      />
    </OnlineShell>
  );
}

/** A screen that can't be drawn leaves the navigation around it at work. */
function withBoundary({ children }: { children: ReactElement }) {
  return <ErrorBoundary frame={asScreen}>{children}</ErrorBoundary>;
}

function asScreen(problem: ReactNode) {
  return <ProblemScreen>{problem}</ProblemScreen>;
}
