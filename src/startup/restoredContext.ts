import { createContext } from 'react';

/** Whether this start is the first with the data of a backup. */
export const RestoredContext = createContext(false);
