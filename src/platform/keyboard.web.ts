import { pageSize, watchPageSize } from './pageSize.web';

/** How far the on-screen keyboard reaches above the bottom edge of the page. */
export function keyboardInset(): number {
  return pageSize().keyboard;
}

export const watchKeyboard = watchPageSize;

export function revealFocusedField(): void {
  document.activeElement?.scrollIntoView({ block: 'nearest' });
}
