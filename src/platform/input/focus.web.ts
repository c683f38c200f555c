import type { RefObject } from 'react';
import type { TextInput, View } from 'react-native';

/** Whether the focus is lost when the control that has it is replaced. */
export const LOSES_FOCUS = true;

/** Takes the focus away; the result gives it back. */
export function takeFocus(): () => void {
  const focused = document.activeElement;
  if (!(focused instanceof HTMLElement) || focused === document.body) return () => {};
  const around = ancestors(focused);
  focused.blur();
  return () => {
    focused.focus({ preventScroll: true });
    const holder = document.activeElement;
    // A browser takes the focus out of a closing sheet only later.
    const isLost = holder === document.body || holder?.closest('[inert]') !== null;
    const place = around.find(({ isConnected }) => isConnected);
    if (isLost && place) keepPlace(place);
  };
}

function ancestors({ parentElement }: HTMLElement): HTMLElement[] {
  return parentElement ? [parentElement, ...ancestors(parentElement)] : [];
}

/** After a control has disappeared, the Tab key continues from its place, but Enter presses nothing there. */
function keepPlace(place: HTMLElement): void {
  if (!place.hasAttribute('tabindex')) {
    place.tabIndex = -1;
    place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true });
  }
  place.focus({ preventScroll: true });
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
  // React ignores focus events while it removes the row.
  queueMicrotask(() => (after?.querySelector<HTMLElement>('button:enabled') ?? sheet ?? other)?.focus());
}

/** For a field with a button that takes the focus and then disappears. */
export function keepFocus(field: RefObject<TextInput | null>): void {
  field.current?.focus();
}

/** For a search whose finds disappear once one is picked. After a touch, it would bring up the on-screen keyboard. */
export function searchOn(field: RefObject<TextInput | null>): void {
  if (document.activeElement?.matches(':focus-visible')) field.current?.focus();
}

/** Keeps the Tab key, the mouse and screen readers out of what lies under a sheet. */
export function setInert(view: View | null, inert: boolean): void {
  if (view instanceof HTMLElement) view.inert = inert;
}
