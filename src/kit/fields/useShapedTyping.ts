import { useLayoutEffect, useState } from 'react';

interface Typed {
  /** Android reports the position of the caret together with the text. */
  nativeEvent: { text: string; selection?: { end: number } };
  /** The native field: `setSelection` exists on Android, the rest in browsers. */
  target: {
    focus: () => void;
    setSelection?: (start: number, end: number) => void;
    value?: string;
    selectionEnd?: number | null;
    setSelectionRange?: (start: number, end: number) => void;
  };
}

/** For fields that show another text than the typed one: keeps the caret behind the last typed character. */
export function useShapedTyping(shape: (typed: string) => string): (event: Typed, typed: string) => void {
  const [move, setMove] = useState<{ field: Typed['target']; caret: number } | null>(null);
  // Android is told the caret after the text, and ignores both when more was typed in the meantime. The caret is set
  // only once: held in place, it would fight the next tap.
  useLayoutEffect(() => move?.field.setSelection?.(move.caret, move.caret), [move]);

  return ({ nativeEvent: { text, selection }, target }, typed) => {
    const shown = shape(typed);
    if (shown === text) return;
    const before = typed === text ? text.slice(0, target.selectionEnd ?? selection?.end) : typed;
    const caret = shown.startsWith(before) ? before.length : shape(before).length;
    if (target.setSelectionRange) {
      // If the text followed later, it would send the caret to its end.
      target.value = shown;
      target.setSelectionRange(caret, caret);
    } else {
      setMove({ field: target, caret });
    }
  };
}
