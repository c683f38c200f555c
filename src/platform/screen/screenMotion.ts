/** Whether a phone moves a new screen into place. */
export const SCREENS_MOVE = true;
