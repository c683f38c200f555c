import { useEffect, useState, type PropsWithChildren } from 'react';
import { Image, View } from 'react-native';

import { isWorkLeft } from '@/client/session/keptWork';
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
import { workHere } from '@/startup/workHere';

import { useAppUpdates } from './useAppUpdates';

const LONGEST_WAIT_MS = 4000;

interface UpdateGateProps extends PropsWithChildren {
  /** Nobody has used this device yet. */
  isNew: boolean;
}

/**
 * Offers a newer app before anything else, but not over a cart or typed work that it would lose. A device in local mode
 * works without a connection and waits for none: there the lock screen offers it.
 */
export function UpdateGate({ isNew, children }: UpdateGateProps) {
  const [waits] = useState(() => canUpdate && !isLocalBackend());
  const [done, setDone] = useState(!waits);
  const checked = useUpdateStore((update) => update.checked);
  const known = useUpdateStore(isUpdateKnown);
  const [read, setRead] = useState(!waits || isNew);
  useEffect(() => {
    if (!read) void Promise.resolve(workHere()).then(() => setRead(true));
  }, [read]);
  useAppUpdates(waits);
  useEffect(() => {
    if (!waits || checked) return undefined;
    const timer = setTimeout(() => setDone(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [waits, checked]);

  // For good: what becomes known later is told, and holds nobody up.
  if (!done && checked && (!known || (read && isWorkLeft()))) setDone(true);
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
        {known && read ? (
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
