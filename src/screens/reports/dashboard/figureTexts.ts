import type { DashboardModel } from '@/client/reports/dashboard';
import { fmt, peso } from '@/rules/fmt';

type Stock = Pick<DashboardModel, 'lowStock' | 'outOfStock' | 'expiringSoon' | 'expired'>;

export function alertTotal({ lowStock, outOfStock, expiringSoon, expired }: Stock): number {
  return lowStock + outOfStock + expiringSoon + expired;
}

export function stockRemark({ lowStock, outOfStock, expiringSoon, expired }: Stock): string {
  return `${fmt.count(lowStock + outOfStock)} low · ${fmt.count(expiringSoon + expired)} near expiry`;
}

export function salesRemark({ revenue, salesTxns }: Pick<DashboardModel, 'revenue' | 'salesTxns'>): string {
  return salesTxns === 0 ? 'No sales yet' : `avg ${peso(revenue / salesTxns)} / sale`;
}

/** The change against the period before, with a true minus. */
export function revenueTrend(change: number | null): { text: string; up: boolean } | undefined {
  if (change === null) return undefined;
  return { text: `${change >= 0 ? '+' : '−'}${Math.abs(change).toFixed(1)}%`, up: change >= 0 };
}

/** In percent of the best seller's. */
export function salesBar(revenue: number, best: number): number {
  return Math.min(100, Math.max(4, (revenue / (best || 1)) * 100));
}
