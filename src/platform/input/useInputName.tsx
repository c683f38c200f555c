import { useId, type ReactNode } from 'react';
import { View, type TextInputProps } from 'react-native';

interface InputName {
  props: TextInputProps;
  /** Stands beside the input. */
  element: ReactNode;
}

/**
 * Names a text input for a screen reader. Of a filled one Android says the text alone, unless another view names it.
 */
export function useInputName(name: string): InputName {
  const id = useId();
  if (name === '') return { props: {}, element: null };
  return {
    props: { accessibilityLabel: name, accessibilityLabelledBy: id },
    element: <View nativeID={id} accessibilityLabel={name} style={{ position: 'absolute', width: 0, height: 0 }} />,
  };
}
