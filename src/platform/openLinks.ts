/** How to close each link to a printer that may be open, by its address. */
export const openLinks = new Map<string, () => Promise<void>>();
