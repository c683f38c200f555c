export const openDateSettings = null;
