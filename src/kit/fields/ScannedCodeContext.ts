import { createContext } from 'react';

/**
 * What a page does with a code that a scanner typed into a field for something else: its product search takes it.
 * Undefined where there is none, as on every sheet that doesn't say otherwise.
 */
export const ScannedCodeContext = createContext<((code: string) => void) | undefined>(undefined);
