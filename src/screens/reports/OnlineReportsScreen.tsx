import Boxes from 'lucide-react-native/icons/boxes';
import ChartColumn from 'lucide-react-native/icons/chart-column';
import FileText from 'lucide-react-native/icons/file-text';
import PiggyBank from 'lucide-react-native/icons/piggy-bank';
import Tag from 'lucide-react-native/icons/tag';
import Users from 'lucide-react-native/icons/users';
import { useEffect, useRef, useState, type RefObject } from 'react';
import { ScrollView, View } from 'react-native';

import { apiErrorMessage } from '@/client/http/errors';
import { moduleEnabled } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { UnderlineTabs } from '@/kit/detail/UnderlineTabs';
import { ErrorState } from '@/kit/ErrorState';
import { ListingIntro } from '@/kit/listing/ListingIntro';
import { Segments } from '@/kit/listing/Segments';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColor } from '@/kit/theme/tokens';
import type { ReportInSight } from '@/printing/reports/printReport';
import { isLocalBackend } from '@/rules/activeMode';
import { phDayKey } from '@/rules/businessTime';
import type { AuthUser } from '@/rules/records/AuthUser';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { periodText, todayText } from './period';
import { PeriodBar, usePeriod } from './PeriodBar';
import { PrintButton } from './PrintButton';
import { Report } from './Report';
import { ReportSkeleton } from './ReportSkeleton';
import { useOnlineReport, type ReportTab } from './useOnlineReport';
import { useReportActions } from './useReportActions';

/** What came in and went out in any period, what the stock is worth, and who owes. */
export function OnlineReportsScreen() {
  const inSightRef = useRef<ReportInSight>(null);
  return (
    <OnlineScreen
      title="Reports"
      needs="reports.read"
      right={<PrintButton inSightRef={inSightRef} />}
      skeleton={
        <View style={{ padding: SPACE.md }}>
          <ReportSkeleton />
        </View>
      }
    >
      <Reports inSightRef={inSightRef} />
    </OnlineScreen>
  );
}

const TABS = [
  { value: 'sales', label: 'Sales', icon: ChartColumn },
  { value: 'expenses', label: 'Expenses', icon: PiggyBank },
  { value: 'inventory', label: 'Inventory', icon: Boxes },
  { value: 'aging', label: 'Aging', icon: FileText },
  { value: 'customers', label: 'Customers', icon: Users },
  { value: 'discounts', label: 'Discounts', icon: Tag },
] as const;

/** The others tell how things stand now. */
const OF_PERIOD = new Set<ReportTab>(['sales', 'expenses', 'discounts']);

function sellsOnAccount(user: AuthUser | null): boolean {
  return moduleEnabled(user, isLocalBackend() ? 'orders' : 'invoices');
}

function isOffered(tab: ReportTab, user: AuthUser | null): boolean {
  if (tab === 'sales') return true;
  if (tab === 'aging' || tab === 'customers') return sellsOnAccount(user);
  if (tab === 'discounts') return moduleEnabled(user, 'pos') || moduleEnabled(user, 'orders');
  return moduleEnabled(user, tab);
}

function Reports({ inSightRef }: { inSightRef: RefObject<ReportInSight | null> }) {
  const { tablet } = useShellLayout();
  const user = useTerminalAuth((session) => session.user);
  const [tab, setTab] = useState<ReportTab>('sales');
  const days = usePeriod();
  const { actions, drawers } = useReportActions();
  const options = { tablet, invoices: sellsOnAccount(user), actions };
  const { summary, model, filters } = useOnlineReport(tab, days.period, options);
  useEffect(() => {
    inSightRef.current = { report: tab, period: days.period, filters };
  });

  const tabs = TABS.filter(({ value }) => isOffered(value, user));
  const ofPeriod = OF_PERIOD.has(tab);
  // Of the figures: those of a page that is left open past midnight aren't today's any more.
  const readOn = summary.dataUpdatedAt > 0 ? phDayKey(summary.dataUpdatedAt) : undefined;
  const words = periodText(days.period, readOn);
  const choose = (key: string) => setTab(TABS.find(({ value }) => value === key)?.value ?? tab);
  return (
    <>
      {!tablet && <UnderlineTabs tabs={tabs} value={tab} onChange={setTab} />}
      <ScrollView
        key={tab}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ gap: SPACE.md, padding: SPACE.md, paddingBottom: 40 }}
      >
        {tablet && (
          <View
            style={{
              flexDirection: 'row',
              flexWrap: 'wrap',
              alignItems: 'center',
              justifyContent: 'space-between',
              gap: SPACE.md,
            }}
          >
            <Segments
              inline
              value={tab}
              options={tabs.map(({ value, label }) => ({ key: value, label }))}
              onChange={choose}
            />
            {ofPeriod && <PeriodBar state={days} />}
          </View>
        )}
        {tablet && <ListingIntro desc={ofPeriod ? words : 'Point-in-time report — shows the current state'} />}
        {!tablet && (ofPeriod ? <PhonePeriod state={days} words={words} /> : <PointInTime />)}
        {model && <Report model={model} />}
        {!model && !summary.error && <ReportSkeleton />}
        {!model && Boolean(summary.error) && (
          <ErrorState
            message={apiErrorMessage(summary.error)}
            onRetry={() => void summary.refetch()}
            retry="Try again"
          />
        )}
      </ScrollView>
      {drawers}
    </>
  );
}

function PhonePeriod({ state, words }: { state: ReturnType<typeof usePeriod>; words: string }) {
  return (
    <View style={{ gap: 8 }}>
      <PeriodBar state={state} />
      <Text size={12} color="color-text-muted">
        {words}
      </Text>
    </View>
  );
}

function PointInTime() {
  const brand = useThemeColor('color-brand');
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
      <View style={{ width: 7, height: 7, borderRadius: 4, backgroundColor: brand }} />
      <Text size={12} color="color-text-muted" style={{ flex: 1 }}>
        Current balances, as of {todayText()} — date range doesn’t apply
      </Text>
    </View>
  );
}
