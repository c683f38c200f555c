/** Browsers know of no such choice. */
export function askForErrorTime(): void {}
