import { useContext, useEffect, useEffectEvent } from 'react';

import { useUnsaved } from './drafts';
import { PlaceContext } from './leave';
import { useOwnKey } from './useOwnKey';

/**
 * The place of a form in a sheet, for its `PlaceContext`. When a lock has closed the sheet and its typed work is still
 * there, the sheet opens again with the values it started with.
 */
export function useSheetPlace(name: string, open: (start: object) => void): string {
  const place = `${useContext(PlaceContext)} ${name}`;
  useOwnKey(place);
  const openAgain = useEffectEvent(() => {
    const unsaved = useUnsaved.getState()[place];
    if (unsaved && !unsaved.settled) open(unsaved.start);
  });
  useEffect(() => openAgain(), []);
  return place;
}
