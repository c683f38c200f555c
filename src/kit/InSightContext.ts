import { createContext } from 'react';
import type { View } from 'react-native';

/** Scrolls the page just far enough to show a part, together with what follows right below it. */
export const InSightContext = createContext<(part: View) => void>(() => {});
