import { useLayoutEffect, useState } from 'react';

interface Typed {
  /** Android tells with the text where the caret stands. */
  nativeEvent: { text: string; selection?: { end: number } };
  /** The field: `setSelection` is Android's, the rest a browser's. */
  target: {
    focus: () => void;
    setSelection?: (start: number, end: number) => void;
    value?: string;
    selectionEnd?: number | null;
    setSelectionRange?: (start: number, end: number) => void;
  };
}

/** For a field that shows another text than the typed one: the caret stays behind what was typed last. */
export function useShapedTyping(shape: (typed: string) => string): (event: Typed) => void {
  const [move, setMove] = useState<{ field: Typed['target']; caret: number } | null>(null);
  // Android gets the caret after the text, and ignores both when more was typed meanwhile. The caret is moved once: if
  // it were held there, it would fight the next tap.
  useLayoutEffect(() => move?.field.setSelection?.(move.caret, move.caret), [move]);

  return ({ nativeEvent: { text, selection }, target }) => {
    const shown = shape(text);
    if (shown === text) return;
    const before = text.slice(0, target.selectionEnd ?? selection?.end);
    const caret = shown.startsWith(before) ? before.length : shape(before).length;
    if (target.setSelectionRange) {
      // A text that came later would send the caret to its end.
      target.value = shown;
      target.setSelectionRange(caret, caret);
    } else {
      setMove({ field: target, caret });
    }
  };
}
