import { useNavigation, useRoutePath } from 'expo-router';
import { useEffect } from 'react';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { addPage, isUnsaved } from '@/kit/form/drafts';
import { leave } from '@/kit/form/leave';

/**
 * The place of the page around a component. Whichever way people leave a page, it asks about what they typed there. A
 * page that they don't see closes without a question, and keeps it.
 */
export function usePlace(): string {
  const place = useRoutePath() ?? '';
  const navigation = useNavigation();

  useEffect(() => addPage({ place, isInSight: () => navigation.isFocused() }), [navigation, place]);

  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        // Signing out doesn't ask: the drafts are kept for the next sign-in.
        if (!navigation.isFocused() || !isUnsaved(place) || !useTerminalAuth.getState().user) return;
        event.preventDefault();
        leave(place, () => navigation.dispatch(event.data.action));
      }),
    [navigation, place],
  );

  return place;
}
