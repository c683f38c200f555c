import { useContext, useEffect, useImperativeHandle, useRef, type Ref } from 'react';
import type { TextInput } from 'react-native';

import { FieldChainContext } from './FieldChain';

/** Adds a text field to the chain of its form, if there is one. `goOn` is called when Enter is pressed in it. */
export function useFieldChain(ref: Ref<TextInput> | undefined, editable: boolean, secret: boolean) {
  const field = useRef<TextInput>(null);
  const chain = useContext(FieldChainContext);
  useImperativeHandle<TextInput | null, TextInput | null>(ref, () => field.current, []);
  useEffect(() => (chain && editable && field.current ? chain.add(field.current) : undefined), [chain, editable]);
  return { field, goOn: chain ? () => field.current && chain.goOnFrom(field.current, secret) : undefined };
}
