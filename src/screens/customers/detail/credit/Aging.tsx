import { useCustomerCredit } from '@/client/customers/useCredit';
import { Card } from '@/kit/Card';
import { Loaded } from '@/kit/detail/Loaded';
import { Text } from '@/kit/Text';
import { AgingBreakdown, type AgingBucket } from '@/screens/customers/detail/AgingBreakdown';

/** How late the customer is with what they owe. */
export function Aging({ customerId }: { customerId: string }) {
  return (
    <Loaded q={useCustomerCredit(customerId)}>
      {({ aging }) => {
        const buckets: AgingBucket[] = aging
          ? [
              { label: 'Current', amount: aging.current, tint: 'current' },
              { label: '1–30 days', amount: aging.d1_30, tint: 'soon' },
              { label: '31–60 days', amount: aging.d31_60, tint: 'late' },
              { label: '61–90 days', amount: aging.d61_90, tint: 'later' },
              { label: 'Over 90', amount: aging.over90, tint: 'latest' },
            ]
          : [];
        return (
          <Card style={{ gap: 12, padding: 14 }}>
            <AgingBreakdown buckets={buckets} />
            {buckets.reduce((sum, { amount }) => sum + amount, 0) <= 0 && (
              <Text size={13} color="color-text-muted">
                No open balance — nothing to age.
              </Text>
            )}
          </Card>
        );
      }}
    </Loaded>
  );
}
