import type { PropsWithChildren } from 'react';

import { Tappable } from '@/kit/Tappable';

import { TickBox } from './TickBox';

interface CheckRowProps extends PropsWithChildren {
  checked: boolean;
  label: string;
  /** What else a screen reader reads. */
  also?: readonly (string | undefined)[];
  onPress: () => void;
}

/** One of several that can be chosen together: a box to tick beside its label. */
export function CheckRow({ checked, label, also, onPress, children }: CheckRowProps) {
  return (
    <Tappable
      role="checkbox"
      chosen={checked}
      accessibilityLabel={label}
      also={also}
      onPress={onPress}
      style={{ minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 8 }}
    >
      <TickBox on={checked} size={22} />
      {children}
    </Tappable>
  );
}
