import { useNavigation, useRoutePath } from 'expo-router';
import { useEffect } from 'react';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isUnsaved } from '@/kit/form/drafts';
import { leave } from '@/kit/form/leave';

/** The place of the page around a component. It asks about typed work whichever way the page is left. */
export function usePlace(): string {
  const place = useRoutePath() ?? '';
  const navigation = useNavigation();

  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        // Signing out doesn't ask: the drafts are kept for the next sign-in.
        if (!isUnsaved(place) || !useTerminalAuth.getState().user) return;
        event.preventDefault();
        leave(place, () => navigation.dispatch(event.data.action));
      }),
    [navigation, place],
  );

  return place;
}
