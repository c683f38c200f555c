import { createContext, useContext, useId, useLayoutEffect, type ReactNode } from 'react';

import { Card } from '@/kit/Card';
import { ErrorBoundary } from '@/kit/ErrorBoundary';
import { ShellContext } from '@/kit/shellLayout';
import { useThemeColor } from '@/kit/theme/tokens';

import { hideLayer, showLayer, type LayerEntry } from './layers';

/** Whether the layer around a component is open: what lies on a leaving layer leaves with it. */
export const LayerOpenContext = createContext(true);

/** The id of the words that name the layer around a component. */
export const LayerNameContext = createContext<string | undefined>(undefined);

interface LayerProps {
  visible: boolean;
  /** Asked for by a tap beside the content, the Escape key and Android's back button. The owner decides. */
  onClose: () => void;
  enter?: LayerEntry['enter'];
  backdrop?: string;
  children: ReactNode;
}

/**
 * Draws its children over the whole window, above every layer that opened before. Each opening starts anew.
 * They are drawn by the layer host: of the screen's own contexts, only the layout flags reach them.
 */
export function Layer({ visible, onClose, enter = 'bottom', backdrop, children }: LayerProps) {
  const owner = useId();
  const layout = useContext(ShellContext);
  const open = useContext(LayerOpenContext) && visible;
  const overlay = useThemeColor('color-overlay');
  const shade = backdrop ?? overlay;

  useLayoutEffect(() => {
    if (!open) return;
    const content = (
      <ShellContext value={layout}>
        <ErrorBoundary frame={asCard}>{children}</ErrorBoundary>
      </ShellContext>
    );
    showLayer(owner, { enter, backdrop: shade, onClose, content });
  }, [open, owner, layout, enter, shade, onClose, children]);

  useLayoutEffect(() => (open ? () => hideLayer(owner) : undefined), [open, owner]);

  return null;
}

function asCard(problem: ReactNode) {
  return <Card style={{ marginTop: 'auto', margin: 16 }}>{problem}</Card>;
}
