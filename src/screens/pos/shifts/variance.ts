import type { NoticeType } from '@/platform/notices';
import { fmt } from '@/rules/fmt';
import { round2 } from '@/screens/pos/cart/cartMath';

/** The difference between a count and what the drawer should contain, to the centavo. */
export function varianceOf(counted: number, expected: number): number {
  // Avoids negative zero, which would read as short.
  return round2(counted - expected) + 0;
}

/** "Short 50.00", "Over 20.00" or "Balanced". */
export function varianceText(variance: number, between = ' '): string {
  if (variance === 0) return 'Balanced';
  return `${variance > 0 ? 'Over' : 'Short'}${between}${fmt.money(Math.abs(variance))}`;
}

/** What a cashier is told after closing a shift. */
export function closingNotice(variance: number): [type: NoticeType, title: string, text: string] {
  if (variance === 0) return ['success', 'Shift closed', 'Drawer balanced — no variance.'];
  return ['info', 'Shift closed', `Cash variance: ${variance > 0 ? '+' : ''}${fmt.money(variance)}`];
}
