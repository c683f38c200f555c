import type { PropsWithChildren } from 'react';

import { useShellLayout } from '@/kit/shellLayout';

import { PageHeader } from './PageHeader';
import { ScreenFrame } from './ScreenFrame';

/** Shown in place of a screen that can't be drawn. */
export function ProblemScreen({ children }: PropsWithChildren) {
  const { tablet } = useShellLayout();
  return (
    <ScreenFrame name="" header={!tablet && <PageHeader title="" />}>
      {children}
    </ScreenFrame>
  );
}
