import { useContext, useEffect, useEffectEvent } from 'react';

import { useUnsaved } from './drafts';
import { PlaceContext } from './leave';

/**
 * Where the form in a sheet stands, which its `PlaceContext` names. When a lock has closed the sheet, and what was typed
 * in it is still there, it is opened again with what it started with.
 */
export function useSheetPlace(name: string, open: (start: object) => void): string {
  const place = `${useContext(PlaceContext)} ${name}`;
  const openAgain = useEffectEvent(() => {
    const unsaved = useUnsaved.getState()[place];
    if (unsaved && !unsaved.settled) open(unsaved.start);
  });
  useEffect(() => openAgain(), []);
  return place;
}
