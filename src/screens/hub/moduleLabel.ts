import type { ShellModule } from '@/shell/modules';

/** How a screen reader calls a module. */
export function moduleLabel({ label, href }: ShellModule): string {
  return href === undefined ? `${label}, coming soon` : label;
}
