import { createContext, useContext } from 'react';

/** The label of the `Field` around a control. */
export const FieldLabelContext = createContext('');

/** What a screen reader calls a control: its own name, or else the label above it. */
export function useFieldLabel(own?: string): string {
  const label = useContext(FieldLabelContext);
  return own ?? label;
}
