import { useRouter } from 'expo-router';
import { View } from 'react-native';

import type { DashboardModel } from '@/client/reports/dashboard';
import { fmt } from '@/rules/fmt';

import { Card } from './Card';
import { activityHref } from './destinations';
import { Empty } from './Empty';
import { ListRow } from './ListRow';
import { useSees } from './useSees';

const TONES: Readonly<Record<string, 'danger' | 'warning'>> = { red: 'danger', amber: 'warning', orange: 'warning' };

/** What happened last in the shop. */
export function Activity({ activity }: Pick<DashboardModel, 'activity'>) {
  const router = useRouter();
  const sees = useSees();
  return (
    <Card title="Recent Activity">
      {activity.length === 0 && <Empty>No recent activity</Empty>}
      <View>
        {activity.slice(0, 5).map((event, index) => {
          const { title, subtitle, color, occurredAt } = event;
          const href = activityHref(event, sees);
          return (
            <ListRow
              key={index}
              first={index === 0}
              tone={TONES[color] ?? 'success'}
              title={title}
              sub={[subtitle, fmt.dateTime(occurredAt)].filter(Boolean).join(' · ')}
              onPress={href && (() => router.push(href))}
            />
          );
        })}
      </View>
    </Card>
  );
}
