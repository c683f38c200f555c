import type { RefObject } from 'react';
import { Keyboard, type TextInput, type View } from 'react-native';

/** Whether the focus is lost when the control that has it is replaced. */
export const LOSES_FOCUS = false;

/**
 * Takes the keyboard away, as a window of its own would. The result gives the focus back where the device does that.
 */
export function takeFocus(): () => void {
  Keyboard.dismiss();
  return () => {};
}

/** A screen reader finds what has opened by itself: all else is hidden from it. */
export function moveFocusInto(_view: View | null): void {}

/** Android moves the focus by itself. */
export function handFocusOn(_row: View | null, _field: RefObject<TextInput | null>): void {}

/** Android leaves the focus where it is. */
export function keepFocus(_field: RefObject<TextInput | null>): void {}

/** The search still has the focus. */
export function searchOn(_field: RefObject<TextInput | null>): void {}

/** Android needs only the property `aria-hidden`. */
export function setInert(_view: View | null, _inert: boolean): void {}
