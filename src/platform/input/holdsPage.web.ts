export const holdsPage = true;
