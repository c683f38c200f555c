/** Goes on where people read that the data stays on this device. An installed app needs no more words. */
export const PLACE_OF_DATA = '';
