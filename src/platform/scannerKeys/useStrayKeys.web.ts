import { useEffect, type RefObject } from 'react';
import type { TextInput } from 'react-native';

/**
 * What is typed while no field has the focus goes into this one: a barcode scanner is a keyboard that types at once.
 */
export function useStrayKeys(field: RefObject<TextInput | null>): void {
  useEffect(() => {
    const catchKey = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) => {
      const isText = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey;
      // Under a sheet the field can't take the focus.
      if (isText && !(document.activeElement instanceof HTMLInputElement)) field.current?.focus();
    };
    document.addEventListener('keydown', catchKey, true);
    return () => document.removeEventListener('keydown', catchKey, true);
  }, [field]);
}
