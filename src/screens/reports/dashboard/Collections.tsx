import { useRouter } from 'expo-router';
import { View } from 'react-native';

import type { DashboardModel } from '@/client/reports/dashboard';
import { isLocalBackend } from '@/rules/activeMode';
import { fmt, peso } from '@/rules/fmt';

import { Card } from './Card';
import { collectionHref } from './destinations';
import { Empty } from './Empty';
import { ListRow } from './ListRow';
import { useModuleAction } from './useModuleAction';

/** What customers paid last. */
export function Collections({ collections }: Pick<DashboardModel, 'collections'>) {
  const router = useRouter();
  const action = useModuleAction(isLocalBackend() ? 'payments' : 'invoices', 'View all ›');
  return (
    <Card title="Recent Collections" action={action}>
      {collections.length === 0 && <Empty>No collections yet</Empty>}
      <View>
        {collections.slice(0, 5).map((collection, index) => {
          const { reference, label, status, amount, tone, date } = collection;
          const href = collectionHref(collection);
          return (
            <ListRow
              key={index}
              first={index === 0}
              tone={tone}
              title={label}
              sub={[reference, fmt.dateShort(date)].filter(Boolean).join(' · ')}
              value={peso(amount)}
              pill={status}
              onPress={href && (() => router.push(href))}
            />
          );
        })}
      </View>
    </Card>
  );
}
