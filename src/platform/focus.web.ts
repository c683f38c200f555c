import type { RefObject } from 'react';
import type { TextInput, View } from 'react-native';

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

/**
 * For a list's row that is being removed: if it has the focus, what follows in the list gets it, or else the sheet, or
 * this field of the page.
 */
export function handFocusOn(row: View | null, field: RefObject<TextInput | null>): void {
  const focused = document.activeElement;
  if (!(row instanceof HTMLElement) || !focused || !row.contains(focused)) return;
  const after = row.parentElement?.nextElementSibling;
  const sheet = row.closest<HTMLElement>('[role=dialog]');
  // After a touch, the field would bring up the on-screen keyboard.
  const other = focused.matches(':focus-visible') ? field.current : null;
  // While React removes the row, it hears of no focus.
  queueMicrotask(() => (after?.querySelector<HTMLElement>('button:enabled') ?? sheet ?? other)?.focus());
}

/** Keeps the Tab key, the mouse and screen readers out of what lies under a sheet. */
export function setInert(view: View | null, inert: boolean): void {
  if (view instanceof HTMLElement) view.inert = inert;
}
