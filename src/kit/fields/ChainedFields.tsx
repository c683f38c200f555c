import { useImperativeHandle, useLayoutEffect, useState, type PropsWithChildren, type Ref } from 'react';

import { FieldChain, FieldChainContext } from './FieldChain';

interface ChainedFieldsProps extends PropsWithChildren {
  ref?: Ref<FieldChain>;
  /** Called when Enter is pressed in the last field. */
  onEnd?: () => void;
}

/** The Enter key moves through the text fields inside. */
export function ChainedFields({ ref, onEnd, children }: ChainedFieldsProps) {
  const [chain] = useState(() => new FieldChain());
  useImperativeHandle(ref, () => chain, [chain]);
  useLayoutEffect(() => chain.endWith(onEnd));
  return <FieldChainContext value={chain}>{children}</FieldChainContext>;
}
