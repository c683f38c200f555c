import { useNavigation, useRoutePath } from 'expo-router';
import { useEffect } from 'react';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isUnsaved } from '@/kit/form/drafts';
import { leave } from '@/kit/form/leave';

/** The place of the page around a component. Whichever way it is left, typed work on it is asked about. */
export function usePlace(): string {
  const place = useRoutePath() ?? '';
  const navigation = useNavigation();

  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        // Who signs out is not held up: the drafts wait for the next sign-in.
        if (!isUnsaved(place) || !useTerminalAuth.getState().user) return;
        event.preventDefault();
        leave(place, () => navigation.dispatch(event.data.action));
      }),
    [navigation, place],
  );

  return place;
}
