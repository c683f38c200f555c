import { useEffect, useRef, type ComponentProps } from 'react';
import { View } from 'react-native';

import type { PageRegion as PageRegionType } from './PageRegion';

const APP_NAME = document.title;

/**
 * The window is named after the current page, and the focus moves into it: to where it last was, or to the beginning.
 */
export function PageRegion({ name, shown, children }: ComponentProps<typeof PageRegionType>) {
  const page = useRef<View>(null);
  const focused = useRef<Element>(null);

  useEffect(() => {
    if (!shown || name === '') return undefined;
    document.title = `${name} · ${APP_NAME}`;
    return () => {
      document.title = APP_NAME;
    };
  }, [shown, name]);

  useEffect(() => {
    if (!shown) return undefined;
    // Later than a sheet that closes together with the previous page and restores its own focus.
    const turn = setTimeout(() => enter(page.current, focused.current));
    return () => clearTimeout(turn);
  }, [shown]);

  return (
    <View
      ref={page}
      role="main"
      aria-label={name}
      tabIndex={-1}
      onFocus={({ target }) => {
        focused.current = target instanceof Element ? target : null;
      }}
      style={{ flex: 1 }}
    >
      {children}
    </View>
  );
}

function enter(page: View | null, last: Element | null): void {
  if (!(page instanceof HTMLElement) || page.contains(document.activeElement)) return;
  page.focus({ preventScroll: true });
  // A text field would bring up the keyboard.
  if (last instanceof HTMLElement && !(last instanceof HTMLInputElement)) last.focus({ preventScroll: true });
}
