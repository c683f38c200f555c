/** Whether a page stands still under a finger that draws on it. Android scrolls before the app hears of the finger. */
export const holdsPage = false;
