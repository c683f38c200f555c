import type { View } from 'react-native';

/** Takes the focus away; the result gives it back. */
export function takeFocus(): () => void {
  const focused = document.activeElement;
  if (!(focused instanceof HTMLElement)) return () => {};
  focused.blur();
  return () => focused.focus({ preventScroll: true });
}

/** Unless something inside has asked for the focus already. */
export function moveFocusInto(view: View | null): void {
  if (view instanceof HTMLElement && !view.contains(document.activeElement)) view.focus({ preventScroll: true });
}

/** Keeps the Tab key, the mouse and screen readers out of what lies under a sheet. */
export function setInert(view: View | null, inert: boolean): void {
  if (view instanceof HTMLElement) view.inert = inert;
}
