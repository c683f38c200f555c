import { useEffect, useState, type PropsWithChildren } from 'react';
import { Image, View } from 'react-native';

import { canUpdate, isUpdateKnown, useUpdateStore } from '@/client/updates/useUpdateStore';
import appIcon from '@/kit/appIcon.png';
import { CenteredPage } from '@/kit/CenteredPage';
import { Button } from '@/kit/controls/Button';
import { LoadingState } from '@/kit/LoadingState';
import { UpdatePrompt } from '@/kit/settings/UpdatePrompt';
import { ToastHost } from '@/kit/sheets/ToastHost';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { isLocalBackend } from '@/rules/activeMode';

import { useAppUpdates } from './useAppUpdates';

const LONGEST_WAIT_MS = 4000;

/**
 * Offers a newer app before anything else. A device in local mode works without a connection and waits for none: there
 * the lock screen offers it.
 */
export function UpdateGate({ children }: PropsWithChildren) {
  const [waits] = useState(() => canUpdate && !isLocalBackend());
  const [done, setDone] = useState(!waits);
  const checked = useUpdateStore((update) => update.checked);
  const known = useUpdateStore(isUpdateKnown);
  useAppUpdates(waits);
  useEffect(() => {
    if (!waits || checked) return undefined;
    const timer = setTimeout(() => setDone(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [waits, checked]);

  // For good: what becomes known later is told, and holds nobody up.
  if (!done && checked && !known) setDone(true);
  if (done) return children;
  return (
    <View style={{ flex: 1 }}>
      <CenteredPage maxWidth={440}>
        <View style={{ alignItems: 'center', gap: SPACE.md, marginBottom: SPACE.xl }}>
          <Image source={appIcon} accessibilityLabel="Quorvel" style={{ width: 72, height: 72 }} />
          <Text size={24} weight="bold" accessibilityRole="header">
            Quorvel Mirelund
          </Text>
        </View>
        {known ? (
          <View style={{ gap: SPACE.md }}>
            <UpdatePrompt />
            <Button variant="ghost" label="Not now" onPress={() => setDone(true)} />
          </View>
        ) : (
          <LoadingState label="Checking for updates…" />
        )}
      </CenteredPage>
      <ToastHost />
    </View>
  );
}
