import { useState } from 'react';

import type { CardFigure, ChartSegment } from '@/kit/charts/chartModels';
import { ChipButton } from '@/kit/charts/ChipButton';
import { DonutCard } from '@/kit/charts/DonutCard';
import { FactsCard } from '@/kit/charts/FactsCard';
import { HeroCard } from '@/kit/charts/HeroCard';
import { KpiRow } from '@/kit/charts/KpiRow';
import { SplitCard } from '@/kit/charts/SplitCard';
import { TrendCard } from '@/kit/charts/TrendCard';
import type { ChartSeries } from '@/kit/charts/TrendPlot';
import { useShellLayout } from '@/kit/shellLayout';

import { Exhibit, Shelf } from './Shelf';

const HERO: CardFigure = {
  label: 'TOTAL REVENUE',
  value: '₱1,284,350.75',
  sub: 'Counter sales + collections on invoices',
};
const MINIS: CardFigure[] = [
  { label: 'NET PROFIT', value: '₱842,100.20', sub: 'After ₱442.3k expenses', fg: 'ok' },
  { label: 'OUTSTANDING A/R', value: '₱96,400.00', sub: 'Unpaid invoices', fg: 'warn' },
  { label: 'REFUNDS', value: '−₱1,204.00', fg: 'bad' },
];

const METHODS: ChartSegment[] = [
  { label: 'Cash', color: '#22C55E', w: 62.5, value: '₱12,802,719.22', pct: '62.5%' },
  { label: 'Mobile wallet', color: '#3B82F6', w: 24.5, value: '₱314,665.93', pct: '24.5%' },
  { label: 'Bank transfer to the main account', color: '#F59E0B', w: 12.6, value: '₱161,828.19', pct: '12.6%' },
  { label: 'Check', color: '#8B5CF6', w: 0.4, value: '₱5,137.41', pct: '0.4%' },
  { label: 'Card', color: '#EF4444', w: 0, value: '₱0.00', pct: '0%' },
];
const WITH_REFUNDS: ChartSegment[] = [
  { label: 'Cash', color: '#22C55E', w: 90, value: '₱900.00', pct: '90%' },
  { label: 'Card', color: '#EF4444', w: -50, value: '−₱500.00', pct: '-50%' },
  { label: 'Mobile wallet', color: '#3B82F6', w: 60, value: '₱600.00', pct: '60%' },
];

const DAYS = [4200, 6900, 5100, 9800, 14_200, 12_100, 3000, 7400, 11_900, 13_500, 9100, 10_400];
const SERIES: ChartSeries[] = [
  { key: 'total', label: 'Total', color: '#6366F1', values: DAYS, bold: true },
  { key: 'orders', label: 'Orders', color: '#3B82F6', values: DAYS.map((day, index) => day * (index % 3) * 0.3) },
  { key: 'pos', label: 'POS', color: '#22C55E', values: DAYS.map((day, index) => day * (1 - (index % 3) * 0.3)) },
];
const withValues = (values: number[]) => SERIES.map(({ key, label, color }) => ({ key, label, color, values }));
const AXES = {
  xs: ['12/01', '12/04', '12/08', '12/12'],
  ys: ['₱14.2k', '₱10.7k', '₱7.1k', '₱3.6k', '₱0'],
  peak: '₱14.2k / day',
};
const NO_AXES = { xs: [], ys: [], peak: '' };

export function ChartsGallery() {
  const { tablet } = useShellLayout();
  const [grouping, setGrouping] = useState('Daily');
  const groups = ['Daily', 'Weekly', 'Monthly'].map((label) => ({
    key: label,
    label,
    on: label === grouping,
    onPress: () => setGrouping(label),
  }));
  return (
    <Shelf>
      <Exhibit title="HeroCard">
        <HeroCard hero={HERO} minis={MINIS} />
      </Exhibit>
      {tablet && (
        <Exhibit title="KpiRow">
          <KpiRow hero={HERO} minis={MINIS} />
        </Exhibit>
      )}
      <Exhibit title="TrendCard">
        <TrendCard tablet={tablet} chart={{ groups, series: SERIES, ...AXES }} />
      </Exhibit>
      <Exhibit title="TrendCard: loading, without sales, a single day, and nothing to tell">
        <TrendCard tablet={tablet} chart={{ groups, series: [], ...NO_AXES, loading: true }} />
        <TrendCard tablet={tablet} chart={{ groups, series: withValues([0, 0]), ...AXES }} />
        <TrendCard tablet={tablet} chart={{ groups, series: withValues([5]), ...AXES }} />
        <TrendCard
          tablet={tablet}
          chart={{
            groups,
            series: [],
            ...NO_AXES,
            empty: 'A trend needs at least two days. Switch to 7 days or 30 days.',
          }}
        />
      </Exhibit>
      <Exhibit title="DonutCard">
        <DonutCard donut={{ total: '₱13.28M', segs: METHODS }} />
        <DonutCard title="MORE REFUNDS THAN SALES BY CARD" donut={{ total: '₱1.0k', segs: WITH_REFUNDS }} />
      </Exhibit>
      <Exhibit title="SplitCard">
        <SplitCard split={{ title: 'BY PAYMENT METHOD', total: '₱13,284,350.75', segs: METHODS }} />
        <SplitCard split={{ title: 'WITH REFUNDS', total: '₱1,000.00', segs: WITH_REFUNDS }} />
      </Exhibit>
      <Exhibit title="FactsCard">
        <FactsCard
          facts={{
            title: 'VAT SUMMARY',
            rows: [
              { k: 'Vatable sales', v: '₱1,146,741.74' },
              { k: 'VAT (12%)', v: '₱137,609.01' },
              { k: 'Total', v: '₱1,284,350.75', bold: true },
            ],
          }}
        />
      </Exhibit>
      <Exhibit row title="ChipButton">
        {groups.map((chip) => (
          <ChipButton key={chip.key} chip={chip} />
        ))}
      </Exhibit>
    </Shelf>
  );
}
