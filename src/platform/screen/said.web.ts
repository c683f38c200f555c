/** A browser says all of a region. */
export const SAID_ITSELF = {};

/** It reads the name of what gets the focus. */
export function say(_text: string): void {}
