import { createContext } from 'react';
import type { View } from 'react-native';

/** Scrolls the page around a part as far as that part needs to show, and what follows right below it. */
export const InSightContext = createContext<(part: View) => void>(() => {});
