import type { RefObject } from 'react';
import type { TextInput } from 'react-native';

/** Here they go into the unseen field. */
export function useStrayKeys(_field: RefObject<TextInput | null>): void {}
