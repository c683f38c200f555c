import type { ShellModule } from './modules';

/** What the badge beside a module means, for a screen reader. */
export function moduleNote({ href }: ShellModule, waiting = 0): string {
  if (href === undefined) return 'coming soon';
  return waiting > 0 ? `${waiting} waiting` : '';
}
