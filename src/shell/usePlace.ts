import { useIsFocused, useNavigation, useRoutePath } from 'expo-router';
import { useEffect } from 'react';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isUnsaved, useUnsaved } from '@/kit/form/drafts';
import { leave } from '@/kit/form/leave';
import { holdBack } from '@/platform/holdBack';

/** The place of the page around a component. Whichever way it is left, typed work on it is asked about. */
export function usePlace(): string {
  const place = useRoutePath() ?? '';
  const navigation = useNavigation();
  const focused = useIsFocused();
  const unsaved = useUnsaved(() => isUnsaved(place));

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

  useEffect(
    () => (unsaved && focused ? holdBack(place, (go) => leave(place, go)) : undefined),
    [unsaved, focused, place],
  );

  return place;
}
