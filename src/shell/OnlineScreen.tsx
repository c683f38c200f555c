import { useState, type PropsWithChildren, type ReactNode } from 'react';

import { ErrorBoundary } from '@/kit/ErrorBoundary';
import { IntroHostContext, type Intro } from '@/kit/listing/IntroHostContext';
import { ListingSkeleton } from '@/kit/listing/ListingSkeleton';
import { useShellLayout } from '@/kit/shellLayout';

import { BellButton } from './BellButton';
import { HomeHeader } from './HomeHeader';
import { PageHeader } from './PageHeader';
import { ScreenFrame } from './ScreenFrame';
import { TitleRow } from './TitleRow';
import { useAfterTransition } from './useAfterTransition';

interface OnlineScreenProps extends PropsWithChildren {
  title: string;
  /** Stands in the header, before its own buttons. */
  right?: ReactNode;
  /** One of the screens that the bottom tabs lead to: its phone header names the shop. */
  home?: boolean;
  /** What shows until the content is built. */
  skeleton?: ReactNode;
}

/** Every screen but the register draws its content inside this. */
export function OnlineScreen({ title, right, home = false, skeleton, children }: OnlineScreenProps) {
  const { tablet } = useShellLayout();
  const arrived = useAfterTransition();
  const [intro, setIntro] = useState<Intro | null>(null);
  const Header = home ? HomeHeader : PageHeader;

  // A turned tablet keeps the content and what was typed into it: it stands at one place in both layouts.
  return (
    <ScreenFrame
      header={
        tablet ? (
          <TitleRow title={title} right={right} intro={intro} />
        ) : (
          <Header title={title}>
            {right}
            <BellButton size={home ? 30 : 40} />
          </Header>
        )
      }
    >
      <IntroHostContext value={tablet ? setIntro : null}>
        {arrived ? <ErrorBoundary>{children}</ErrorBoundary> : (skeleton ?? <ListingSkeleton />)}
      </IntroHostContext>
    </ScreenFrame>
  );
}
