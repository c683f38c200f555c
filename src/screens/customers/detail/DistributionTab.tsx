import Route from 'lucide-react-native/icons/route';

import type { CustomerAccount } from '@/client/customers/customers';
import { useCustomerDistribution } from '@/client/customers/useCustomers';
import { distributionChannel, type DistRecord } from '@/client/inventory/distribution';
import { ListCard } from '@/kit/listing/ListCard';
import { useListState } from '@/kit/listing/useListState';
import { fmt } from '@/rules/fmt';

/** Which lots the customer was sold. */
export function DistributionTab({ customer: { id } }: { customer: CustomerAccount }) {
  const list = useListState();
  return (
    <ListCard
      list={list}
      query={useCustomerDistribution(id, list.page)}
      row={lotRow}
      count="record"
      empty={{ title: 'No distribution records', subtitle: 'No distribution records for this customer yet.' }}
    />
  );
}

function lotRow({ product, variant, lot, expiry, channel, reference, qty, unit, at, recalled }: DistRecord) {
  return {
    icon: Route,
    tone: recalled ? 'danger' : 'info',
    title: [product, variant].filter(Boolean).join(' · '),
    meta: [lot && `Lot ${lot}`, expiry && `Exp ${fmt.dateShort(expiry)}`, distributionChannel(channel)]
      .filter(Boolean)
      .join(' · '),
    extra: recalled ? 'Recalled lot' : (reference ?? ''),
    extraTone: recalled ? 'danger' : 'muted',
    value: [fmt.qty(qty), unit].filter(Boolean).join(' '),
    pill: recalled ? 'RECALLED' : fmt.dateShort(at),
    pillTone: recalled ? 'danger' : 'muted',
  } as const;
}
