import { createContext } from 'react';

/**
 * What a page does with a code that a scanner typed into an unrelated field: its product search takes it. Undefined
 * where there is no such search, as on every sheet that doesn't set it.
 */
export const ScannedCodeContext = createContext<((code: string) => void) | undefined>(undefined);
