import { createContext } from 'react';
import { create } from 'zustand';

import { isUnsaved, lossAt, type Loss } from './drafts';

/** Where a form is, so that leaving that place can ask about it. See `useUnsaved`. */
export const PlaceContext = createContext('');

interface Leaving {
  place: string;
  go: () => void;
  loss?: Loss;
}

/** What happens after the answer. */
export const useLeaving = create<Leaving | null>(() => null);

/** Leaves at once, or asks first if typed work at this place would be lost. */
export function leave(place: string, go: () => void): void {
  if (isUnsaved(place)) useLeaving.setState({ place, go, loss: lossAt(place) }, true);
  else go();
}

export function stay(): void {
  useLeaving.setState(null, true);
}
