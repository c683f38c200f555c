import type { ChartPoint, Grouping } from '@/client/reports/reportRows';
import type { TrendChartModel } from '@/kit/charts/TrendCard';

import { shortPeso } from './segsOf';

const GROUPINGS = [
  { key: 'daily', label: 'Daily', unit: 'day' },
  { key: 'weekly', label: 'Weekly', unit: 'week' },
  { key: 'monthly', label: 'Monthly', unit: 'month' },
] as const;

interface Trend {
  /** Undefined while they load. */
  points?: readonly ChartPoint[];
  /** They can’t be read. The buttons stay: they lead back to what was read. */
  isUnread?: boolean;
  /** Of the period. */
  days: number;
  grouping: Grouping;
  onGroup: (grouping: Grouping) => void;
  tablet: boolean;
}

export function trendChart({ points, isUnread = false, days, grouping, onGroup, tablet }: Trend): TrendChartModel {
  const groups = GROUPINGS.map(({ key, label }) => ({ key, label, on: key === grouping, onPress: () => onGroup(key) }));
  const blank = { groups, series: [], xs: [], ys: [], peak: '' };
  if (isUnread) return { ...blank, empty: 'This can’t be read now.' };
  if (!points) return { ...blank, loading: true };
  const peak = Math.max(0, ...points.map(({ total }) => total));
  const unit = GROUPINGS.find(({ key }) => key === grouping)?.unit ?? 'day';
  if (points.length < 2 || peak === 0) return { ...blank, empty: whyEmpty({ days, tablet }, unit, peak) };
  return {
    groups,
    peak: `${shortPeso(peak)} / ${unit}`,
    xs: trendLabels(
      points.map(({ period }) => period),
      tablet ? 7 : 4,
    ),
    ys: [4, 3, 2, 1, 0].map((quarter) => shortPeso((peak * quarter) / 4)),
    series: [
      { key: 'total', label: 'Total', color: '#6366F1', values: points.map(({ total }) => total), bold: true },
      { key: 'orders', label: 'Orders', color: '#3B82F6', values: points.map(({ orders }) => orders) },
      { key: 'pos', label: 'POS', color: '#22C55E', values: points.map(({ pos }) => pos) },
    ],
  };
}

function whyEmpty({ days, tablet }: Pick<Trend, 'days' | 'tablet'>, unit: string, peak: number): string {
  if (days === 1) {
    return `A trend needs at least two days. ${tablet ? 'Choose an earlier first day.' : 'Switch to 7 days or 30 days.'}`;
  }
  if (peak === 0) return 'No revenue in this range yet.';
  return unit === 'day'
    ? 'Only one day in this range has revenue — a trend needs two.'
    : `Only one ${unit} in this range — switch to Daily.`;
}

/** As many as there is room for, evenly spread from the first period to the last: "03/09", or a month as it is. */
export function trendLabels(periods: readonly string[], room: number): string[] {
  const count = Math.min(room, periods.length);
  return Array.from({ length: count }, (_, index) => {
    const period = periods[Math.round((index * (periods.length - 1)) / Math.max(1, count - 1))] ?? '';
    return period.length === 10 ? period.slice(5).replace('-', '/') : period;
  });
}
