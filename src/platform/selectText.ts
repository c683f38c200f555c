import type { TextInput } from 'react-native';

import { noteSelected, noteTapped } from './scannerKeys';

let came: TextInput | null = null;
let left: TextInput | null = null;
/** When the app has drawn that. */
let drawnAt = Infinity;

/**
 * A field got or lost the focus. A busy phone may hear at once that somebody has left a field and is back: then Android
 * has only set the caret. If it hears only now that the field had the focus before, Android has selected by itself again.
 */
export function noteMove(field: TextInput | null, hasFocus: boolean): void {
  if (hasFocus) came = field;
  else if (field !== came) left = field;
  drawnAt = Infinity;
  void noteDrawn();
  setTimeout(forgetMoves);
}

async function noteDrawn(): Promise<void> {
  // `queueMicrotask` doesn't wait for all that was heard at once, and React draws the last of it between the two.
  await Promise.resolve();
  await Promise.resolve();
  drawnAt = performance.now();
}

function forgetMoves(): void {
  came = left = null;
}

/** A finger has touched the screen. If the phone got busy again meanwhile, it hears of that before any timer. */
export function noteTouch(at: number): void {
  if (at > drawnAt) forgetMoves();
}

/** Of the field that just got the focus, the app has heard only now that it was left. */
export function isBack(): boolean {
  return came !== null && came === left;
}

/** What is typed or scanned next takes the place of the text, even if a tap has just set the caret in one of these. */
export function selectText(field: TextInput | null, text: string, tapped: readonly string[] = []): void {
  // The tap that brings the focus selects by itself. If the phone was busy, a first digit may be in its place by now.
  const hadFocus = field !== null && (field.isFocused() || field === left);
  if (hadFocus) field.setSelection(0, text.length);
  noteSelected();
  if (hadFocus && tapped.length > 0) noteTapped(tapped, field);
}
