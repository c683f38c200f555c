export const SCREENS_MOVE = false;
