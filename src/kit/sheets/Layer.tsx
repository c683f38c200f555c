import { createContext, useContext, useId, useLayoutEffect, type ReactNode } from 'react';

import { Card } from '@/kit/Card';
import { ErrorBoundary } from '@/kit/ErrorBoundary';
import { ShellContext } from '@/kit/shellLayout';
import { useThemeColor } from '@/kit/theme/tokens';

import { hideLayer, showLayer, type LayerEntry } from './layers';

/** Whether the layer around a component is open. What lies on a closing layer closes with it. */
export const LayerOpenContext = createContext(true);

/** The id of the title that names the layer around a component. */
export const LayerNameContext = createContext<string | undefined>(undefined);

interface LayerProps {
  visible: boolean;
  /**
   * Called for a tap outside the content, for the Escape key and for Android's back button. The owner decides what to
   * do.
   */
  onClose: () => void;
  enter?: LayerEntry['enter'];
  backdrop?: string;
  children: ReactNode;
}

/**
 * Draws its children over the whole window, above all layers that opened earlier. Each opening starts afresh. The layer
 * host draws them, so of the screen's own contexts only the layout flags reach them.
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
