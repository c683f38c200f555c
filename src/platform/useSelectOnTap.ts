import type { TextInputProps } from 'react-native';

/** For a text field: selects its text when the focus comes, and tells of a tap once that has set the caret. */
export function useSelectOnTap(tapped: () => void): Pick<TextInputProps, 'selectTextOnFocus' | 'onPress'> {
  return { selectTextOnFocus: true, onPress: tapped };
}
