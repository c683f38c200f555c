/** Browsers tell the page of all keys. */
export function UnseenField() {
  return null;
}
