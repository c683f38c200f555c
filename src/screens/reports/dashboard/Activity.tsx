import { useRouter } from 'expo-router';

import type { DashboardModel } from '@/client/reports/dashboard';
import { fmt } from '@/rules/fmt';
import { useSees } from '@/shell/menu/useSees';

import { Card } from './Card';
import { activityHref } from './destinations';
import { Lines } from './Lines';
import { ListRow } from './ListRow';
import { usePaymentOpener } from './usePaymentOpener';

const TONES: Readonly<Record<string, 'danger' | 'warning'>> = { red: 'danger', amber: 'warning', orange: 'warning' };

/** What happened last in the shop. */
export function Activity({ activity }: Pick<DashboardModel, 'activity'>) {
  const router = useRouter();
  const sees = useSees();
  const payments = usePaymentOpener();
  return (
    <Card title="Recent Activity">
      <Lines items={activity.slice(0, 5)} empty="No recent activity">
        {(event, first) => {
          const href = activityHref(event, sees);
          const openPayment = event.type === 'payment' ? payments.openerOf(event.drawerId, event.reference) : undefined;
          return (
            <ListRow
              first={first}
              tone={TONES[event.color] ?? 'success'}
              title={event.title}
              sub={[event.subtitle, fmt.dateTime(event.occurredAt)].filter(Boolean).join(' · ')}
              onPress={href ? () => router.push(href) : openPayment}
            />
          );
        }}
      </Lines>
      {payments.drawer}
    </Card>
  );
}
