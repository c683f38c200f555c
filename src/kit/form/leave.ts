import { createContext } from 'react';
import { create } from 'zustand';

import { isUnsaved, lossAt, type Loss } from './drafts';

/** Where a form stands: it names what would be left with it. See `useUnsaved`. */
export const PlaceContext = createContext('');

interface Leaving {
  place: string;
  go: () => void;
  loss?: Loss;
}

/** What waits for an answer. */
export const useLeaving = create<Leaving | null>(() => null);

/** Goes at once, or asks first when something typed at this place would get lost. */
export function leave(place: string, go: () => void): void {
  if (isUnsaved(place)) useLeaving.setState({ place, go, loss: lossAt(place) }, true);
  else go();
}

export function stay(): void {
  useLeaving.setState(null, true);
}
