/** Goes on where people read that the data stays on this device. */
export const PLACE_OF_DATA =
  ' The shop opens only in this browser and at this address, and clearing the browser’s data deletes it. Private and guest windows don’t keep it.';
