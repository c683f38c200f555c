import type { RefObject } from 'react';
import type { TextInput } from 'react-native';

/** Android sends no keys to an app in which no field has the focus. */
export function useStrayKeys(_field: RefObject<TextInput | null>): void {}
