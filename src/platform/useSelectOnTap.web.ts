/** The property that Android has would select a moment late here, and with it what was typed by then. */
export function useSelectOnTap(tapped: () => void) {
  return { onFocus: selectAll, onClick: tapped };
}

function selectAll({ target }: { target: unknown }): void {
  if (target instanceof HTMLInputElement) target.select();
}
